import ExpoModulesCore
import PhotosUI

/// The album tells of a photo only once it has come from the cloud, long after it has gone itself.
public class LatePhotoModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinLatePhoto")

    AsyncFunction("isAlbumOpen") { () -> Bool in
      self.appContext?.utilities?.currentViewController() is PHPickerViewController
    }
    .runOnQueue(.main)
  }
}
