import ExpoModulesCore

/// How WeChat brings the user back. It calls everything sent, so its answer says nothing; but the first time it only
/// makes sure that the app is the one it says it is, and goes on when it is told.
public class WechatReturn: ExpoAppDelegateSubscriber, WXApiDelegate {
  public func application(
    _ app: UIApplication,
    open url: URL,
    options: [UIApplication.OpenURLOptionsKey: Any] = [:]
  ) -> Bool {
    return WXApi.handleOpen(url, delegate: self)
  }

  public func application(
    _ application: UIApplication,
    continue userActivity: NSUserActivity,
    restorationHandler: @escaping ([UIUserActivityRestoring]?) -> Void
  ) -> Bool {
    return WXApi.handleOpenUniversalLink(userActivity, delegate: self)
  }
}
