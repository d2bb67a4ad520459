import AVFoundation

/// Whether the role is heard aloud, as long as there is no headset.
enum Loudspeaker {
  static var isOn = false

  /// The microphone does so too as it opens, and before that there is nothing to choose from.
  static func apply() throws {
    let session = AVAudioSession.sharedInstance()
    guard session.mode == .voiceChat else { return }
    // The system would take the sound away from a headset, too.
    let hasHeadset = session.currentRoute.outputs.contains {
      $0.portType != .builtInReceiver && $0.portType != .builtInSpeaker
    }
    try session.overrideOutputAudioPort(isOn && !hasHeadset ? .speaker : .none)
  }
}
