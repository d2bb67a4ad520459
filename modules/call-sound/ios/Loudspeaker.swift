import AVFoundation

/// Selects the loudspeaker or the earpiece for calls. A headset is preferred to both.
enum Loudspeaker {
  static var isOn = false

  /// Applies `isOn`. Does nothing before the microphone is open, which then calls this function itself.
  static func apply() throws {
    let session = AVAudioSession.sharedInstance()
    guard session.mode == .voiceChat else { return }
    // Selecting the loudspeaker would also take the sound away from a headset.
    let hasHeadset = session.currentRoute.outputs.contains {
      $0.portType != .builtInReceiver && $0.portType != .builtInSpeaker
    }
    try session.overrideOutputAudioPort(isOn && !hasHeadset ? .speaker : .none)
  }
}
