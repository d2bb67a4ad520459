import AVFoundation

/// Whether the role is heard aloud, as long as there is no headset.
enum Loudspeaker {
  static var isOn = false

  /// The microphone does so too as it opens, and before that there is nothing to choose from.
  static func apply() throws {
    let session = AVAudioSession.sharedInstance()
    guard session.mode == .voiceChat else { return }
    try session.overrideOutputAudioPort(isOn ? .speaker : .none)
  }
}
