import ExpoModulesCore
import PhotosUI

/// Reports to JavaScript whether the photo album is open. The album closes as soon as the user has
/// picked a photo, but returns the photo only after its download from iCloud.
public class LatePhotoModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinLatePhoto")

    AsyncFunction("isAlbumOpen") { () -> Bool in
      self.appContext?.utilities?.currentViewController() is PHPickerViewController
    }
    .runOnQueue(.main)
  }
}
