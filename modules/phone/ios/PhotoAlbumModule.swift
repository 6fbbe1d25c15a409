import ExpoModulesCore
import Photos
import UIKit

/// Puts pictures where the user's photos are.
public class PhotoAlbumModule: Module {
  public func definition() -> ModuleDefinition {
    Name("PhotoAlbum")

    // Answers false when the user doesn't allow it. Photos have no names there.
    AsyncFunction("add") { (uri: URL, _: String) async throws -> Bool in
      guard await PHPhotoLibrary.requestAuthorization(for: .addOnly) == .authorized else {
        return false
      }
      // The album refuses a file whose ending is another's: what it holds counts here.
      guard let picture = UIImage(contentsOfFile: uri.path) else {
        throw Exception(name: "NoPicture", description: "No picture at \(uri)")
      }
      try await PHPhotoLibrary.shared().performChanges {
        PHAssetChangeRequest.creationRequestForAsset(from: picture)
      }
      return true
    }
  }
}
