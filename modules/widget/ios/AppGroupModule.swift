import ExpoModulesCore
import WidgetKit

/// Writes values to the storage of the app group, which the app shares with the home-screen widget.
public class AppGroupModule: Module {
  public func definition() -> ModuleDefinition {
    Name("AppGroupModule")

    AsyncFunction("setValue") { (key: String, value: String) in
      // Builds without an app group have no widget, so do nothing.
      guard let groupId = Bundle.main.object(forInfoDictionaryKey: "OmbrinAppGroup") as? String else { return }
      UserDefaults(suiteName: groupId)?.set(value, forKey: key)
    }

    AsyncFunction("reloadTimelines") { (kind: String) in
      WidgetCenter.shared.reloadTimelines(ofKind: kind)
    }
  }
}
