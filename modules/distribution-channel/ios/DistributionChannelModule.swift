import ExpoModulesCore

/// The channel that the build was made for, as its Info.plist names it.
public class DistributionChannelModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinDistributionChannel")

    Constant("channel") {
      Bundle.main.object(forInfoDictionaryKey: "OmbrinDistributionChannel") as? String
    }
  }
}
