import ExpoModulesCore
import Photos

/// Puts pictures where the user's photos are.
public class PhotoAlbumModule: Module {
  public func definition() -> ModuleDefinition {
    Name("PhotoAlbum")

    // Answers false when the user doesn't allow it.
    AsyncFunction("add") { (uri: URL, name: String) async throws -> Bool in
      guard await PHPhotoLibrary.requestAuthorization(for: .addOnly) == .authorized else {
        return false
      }
      try await PHPhotoLibrary.shared().performChanges {
        let options = PHAssetResourceCreationOptions()
        options.originalFilename = name
        PHAssetCreationRequest.forAsset().addResource(with: .photo, fileURL: uri, options: options)
      }
      return true
    }
  }
}
