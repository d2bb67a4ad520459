import ExpoModulesCore
import WidgetKit

/// Texts by their keys in the app group, which the app shares with its widget.
public class AppGroupModule: Module {
  public func definition() -> ModuleDefinition {
    Name("AppGroupModule")

    AsyncFunction("setValue") { (key: String, text: String) in
      // Without a group there is no widget that could read it.
      guard let group = Bundle.main.object(forInfoDictionaryKey: "OmbrinAppGroup") as? String else { return }
      UserDefaults(suiteName: group)?.set(text, forKey: key)
    }

    AsyncFunction("reloadTimelines") { (kind: String) in
      WidgetCenter.shared.reloadTimelines(ofKind: kind)
    }
  }
}
