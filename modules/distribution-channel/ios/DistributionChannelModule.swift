import ExpoModulesCore

/// Returns the distribution channel of this build from Info.plist.
public class DistributionChannelModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinDistributionChannel")

    Constant("channel") {
      Bundle.main.object(forInfoDictionaryKey: "OmbrinDistributionChannel") as? String
    }
  }
}
