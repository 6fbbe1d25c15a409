import ExpoModulesCore

/// A mini program's page where it has a `userName`, else a link where it has a `url`, else the picture alone.
struct Message: Record {
  @Field
  var title: String = ""

  @Field
  var text: String = ""

  @Field
  var url: String = ""

  /// A file on this phone.
  @Field
  var picture: URL?

  @Field
  var userName: String = ""

  @Field
  var path: String = ""

  @Field
  var type: Int = 0
}

/// Hands things to WeChat, which wants to be called on the main thread. Each function answers whether it has taken them.
public class WechatModule: Module {
  public func definition() -> ModuleDefinition {
    Name("Wechat")

    AsyncFunction("register") { (appId: String, universalLink: String) -> Bool in
      return WXApi.registerApp(appId, universalLink: universalLink)
    }
    .runOnQueue(.main)

    AsyncFunction("isInstalled") { () -> Bool in
      return WXApi.isWXAppInstalled()
    }
    .runOnQueue(.main)

    AsyncFunction("send") { (message: Message, scene: Int, promise: Promise) in
      let request = SendMessageToWXReq()
      request.bText = false
      request.message = try self.content(of: message)
      request.scene = Int32(scene)
      WXApi.send(request) { isTaken in
        promise.resolve(isTaken)
      }
    }
    .runOnQueue(.main)

    AsyncFunction("openProgram") { (userName: String, path: String, type: Int, promise: Promise) in
      let request = WXLaunchMiniProgramReq()
      request.userName = userName
      request.path = path
      request.miniProgramType = self.kind(type)
      WXApi.send(request) { isTaken in
        promise.resolve(isTaken)
      }
    }
    .runOnQueue(.main)
  }

  private func content(of message: Message) throws -> WXMediaMessage {
    let picture = try message.picture.map { try Data(contentsOf: $0) }
    let content = WXMediaMessage()
    content.title = message.title
    content.description = message.text
    if !message.userName.isEmpty {
      let program = WXMiniProgramObject()
      program.webpageUrl = message.url
      program.userName = message.userName
      program.path = message.path
      program.miniProgramType = kind(message.type)
      program.hdImageData = picture
      content.mediaObject = program
    } else if !message.url.isEmpty {
      let page = WXWebpageObject()
      page.webpageUrl = message.url
      content.mediaObject = page
      content.thumbData = picture
    } else if let picture {
      let image = WXImageObject()
      image.imageData = picture
      content.mediaObject = image
    }
    return content
  }

  private func kind(_ type: Int) -> WXMiniProgramType {
    return WXMiniProgramType(rawValue: UInt(type)) ?? .release
  }
}
