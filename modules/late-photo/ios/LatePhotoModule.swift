import ExpoModulesCore
import PhotosUI

/// The album tells of a photo only once it has come from the cloud, long after it has gone itself.
public class LatePhotoModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinLatePhoto")

    Function("isAlbumOpen") { () -> Bool in
      DispatchQueue.main.sync {
        self.appContext?.utilities?.currentViewController() is PHPickerViewController
      }
    }
  }
}
