import ExpoModulesCore
import UIKit

/// Lets what has begun go on for a while after the app has left the screen.
public class BackgroundTimeModule: Module {
  private var task = UIBackgroundTaskIdentifier.invalid

  public func definition() -> ModuleDefinition {
    Name("BackgroundTime")

    AsyncFunction("begin") { () -> Void in
      guard self.task == .invalid else {
        return
      }
      // The system ends an app that overstays.
      self.task = UIApplication.shared.beginBackgroundTask { [weak self] in self?.end() }
    }
    .runOnQueue(.main)

    AsyncFunction("end") { () -> Void in
      self.end()
    }
    .runOnQueue(.main)
  }

  private func end() {
    guard task != .invalid else {
      return
    }
    UIApplication.shared.endBackgroundTask(task)
    task = .invalid
  }
}
