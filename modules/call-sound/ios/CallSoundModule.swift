import AVFoundation
import ExpoModulesCore
import UIKit

/// The sound of calls: the microphone, the loudspeaker, and turning the screen off at the ear. Do
/// not change the audio session's category while the microphone is open, because the change stops
/// the microphone.
public class CallSoundModule: Module {
  /// Whether a call uses the earpiece. Use this property only on the main thread.
  private var isUsedAtEar = false

  public func definition() -> ModuleDefinition {
    Name("OmbrinCallSound")

    OnCreate {
      let center = NotificationCenter.default
      center.addObserver(
        self, selector: #selector(handleRouteChange(_:)), name: AVAudioSession.routeChangeNotification, object: nil)
      center.addObserver(
        self,
        selector: #selector(updateProximityMonitoring),
        name: UIDevice.proximityStateDidChangeNotification,
        object: nil
      )
    }

    OnDestroy {
      NotificationCenter.default.removeObserver(self)
      // If JavaScript restarts during a call, it does not end the proximity monitoring, so end it
      // here.
      DispatchQueue.main.async {
        self.isUsedAtEar = false
        self.updateProximityMonitoring()
      }
    }

    AsyncFunction("setLoudspeaker") { (isOn: Bool) in
      Loudspeaker.isOn = isOn
      try Loudspeaker.apply()
    }

    AsyncFunction("darkenAtEar") { (isOn: Bool) in
      DispatchQueue.main.async {
        self.isUsedAtEar = isOn
        self.updateProximityMonitoring()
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

  /// Turns the proximity monitoring on or off. While the monitoring is on, an iPhone turns its
  /// screen off when the sensor is covered. If the phone is at the ear when a call ends, keep the
  /// monitoring on until the phone is taken away: React Native's timers stop while the screen is
  /// off, and only continue after iOS has reported that the sensor is no longer covered.
  @MainActor @objc private func updateProximityMonitoring() {
    UIDevice.current.isProximityMonitoringEnabled = isUsedAtEar || UIDevice.current.proximityState
  }

  /// When a headset is disconnected, iOS selects the earpiece, so select the loudspeaker again.
  @objc private func handleRouteChange(_ notification: Notification) {
    let reason = notification.userInfo?[AVAudioSessionRouteChangeReasonKey] as? UInt
    guard Loudspeaker.isOn, reason == AVAudioSession.RouteChangeReason.oldDeviceUnavailable.rawValue else { return }
    try? Loudspeaker.apply()
  }
}
