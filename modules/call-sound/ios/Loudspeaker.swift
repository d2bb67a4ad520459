import AVFoundation

/// Selects the loudspeaker or the earpiece for calls. A headset is preferred to both.
enum Loudspeaker {
  static var isOn = false

  /// Applies `isOn`. Does nothing until the microphone is open. The microphone calls this function
  /// when it opens.
  static func apply() throws {
    let session = AVAudioSession.sharedInstance()
    guard session.mode == .voiceChat else { return }
    // Do not select the loudspeaker while a headset is connected, because the sound would no longer
    // play in the headset.
    let hasHeadset = session.currentRoute.outputs.contains {
      $0.portType != .builtInReceiver && $0.portType != .builtInSpeaker
    }
    try session.overrideOutputAudioPort(isOn && !hasHeadset ? .speaker : .none)
  }
}
