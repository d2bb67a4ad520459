import AVFoundation
import ExpoModulesCore
import UIKit

/// How a call is heard and spoken into. Nothing here changes what the sound is for while the microphone is open.
public class CallSoundModule: Module {
  /// Only the main thread looks here.
  private var isUsedAtEar = false

  public func definition() -> ModuleDefinition {
    Name("OmbrinCallSound")

    OnCreate {
      let center = NotificationCenter.default
      center.addObserver(
        self, selector: #selector(takeRoute(_:)), name: AVAudioSession.routeChangeNotification, object: nil)
      center.addObserver(
        self, selector: #selector(guardScreen), name: UIDevice.proximityStateDidChangeNotification, object: nil)
    }

    OnDestroy {
      NotificationCenter.default.removeObserver(self)
      // An app that starts anew in the middle of a call takes nothing back.
      DispatchQueue.main.async {
        self.isUsedAtEar = false
        self.guardScreen()
      }
    }

    AsyncFunction("setLoudspeaker") { (isOn: Bool) in
      Loudspeaker.isOn = isOn
      try Loudspeaker.apply()
    }

    AsyncFunction("darkenAtEar") { (isOn: Bool) in
      DispatchQueue.main.async {
        self.isUsedAtEar = isOn
        self.guardScreen()
      }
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

  /// While an iPhone watches for it, its screen is dark whenever something lies on it. One that is at the
  /// ear as a call ends watches until it is taken away: React Native's timers wait for word of that.
  @MainActor @objc private func guardScreen() {
    UIDevice.current.isProximityMonitoringEnabled = isUsedAtEar || UIDevice.current.proximityState
  }

  /// A headset that goes leaves the sound to the earpiece, whatever was wished for before it came.
  @objc private func takeRoute(_ notification: Notification) {
    let reason = notification.userInfo?[AVAudioSessionRouteChangeReasonKey] as? UInt
    guard Loudspeaker.isOn, reason == AVAudioSession.RouteChangeReason.oldDeviceUnavailable.rawValue else { return }
    try? Loudspeaker.apply()
  }
}
