import AVFoundation
import ExpoModulesCore

/// How a call is heard and spoken into. Nothing here changes what the sound is for while the microphone is open.
public class CallSoundModule: Module {
  public func definition() -> ModuleDefinition {
    Name("OmbrinCallSound")

    OnCreate {
      for name in [AVAudioSession.routeChangeNotification, UIDevice.proximityStateDidChangeNotification] {
        NotificationCenter.default.addObserver(self, selector: #selector(takeRoute(_:)), name: name, object: nil)
      }
    }

    OnDestroy {
      NotificationCenter.default.removeObserver(self)
    }

    AsyncFunction("setLoudspeaker") { (isOn: Bool) in
      Loudspeaker.isOn = isOn
      try Loudspeaker.apply()
    }

    Class(Microphone.self) {
      Constructor { () -> Microphone in
        Microphone()
      }

      AsyncFunction("start") { (microphone: Microphone) in
        try microphone.start()
      }

      Function("stop") { (microphone: Microphone) in
        microphone.stop()
      }
    }
  }

  /// A headset that goes leaves the sound to the earpiece, whatever was wished for before it came.
  @objc private func takeRoute(_ notification: Notification) {
    Loudspeaker.guardScreen()
    let reason = notification.userInfo?[AVAudioSessionRouteChangeReasonKey] as? UInt
    guard Loudspeaker.isOn, reason == AVAudioSession.RouteChangeReason.oldDeviceUnavailable.rawValue else { return }
    try? Loudspeaker.apply()
  }
}
