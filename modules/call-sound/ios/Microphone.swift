import AVFoundation
import ExpoModulesCore

/// What the user says in a call, while the role is heard.
final class Microphone: SharedObject {
  private let work = DispatchQueue(label: "app.ombrin.microphone")
  private var isOpen = false
  private var engine: AVAudioEngine?
  private var changes: NSObjectProtocol?

  func start() throws {
    try work.sync {
      let session = AVAudioSession.sharedInstance()
      guard session.recordPermission == .granted else { throw NoMicrophoneException() }
      isOpen = true
      // With a headset too the role is heard meanwhile. To change this while the engine runs would stop it.
      try session.setCategory(.playAndRecord, mode: .voiceChat, options: [bluetooth])
      try session.setActive(true)
      try? Loudspeaker.apply()
      try listen()
    }
  }

  func stop() {
    work.sync {
      guard isOpen else { return }
      isOpen = false
      hush()
      let session = AVAudioSession.sharedInstance()
      try? session.setMode(.default)
      try? session.setActive(false, options: .notifyOthersOnDeactivation)
    }
  }

  private func listen() throws {
    let engine = AVAudioEngine()
    let input = engine.inputNode
    let format = input.outputFormat(forBus: 0)
    // Without a microphone the next line would end the app.
    guard format.sampleRate > 0, format.channelCount > 0 else { throw NoMicrophoneException() }
    input.installTap(onBus: 0, bufferSize: AVAudioFrameCount(format.sampleRate / 10), format: format) {
      [weak self] buffer, _ in self?.tell(buffer)
    }
    // A headset that comes or goes stops the engine, and a new one hears through what is there now.
    changes = NotificationCenter.default.addObserver(
      forName: .AVAudioEngineConfigurationChange, object: engine, queue: nil
    ) { [weak self] _ in
      self?.goOn()
    }
    self.engine = engine
    do {
      try engine.start()
    } catch {
      hush()
      throw error
    }
  }

  private func goOn() {
    work.async { [weak self] in
      guard let self, self.isOpen else { return }
      self.hush()
      // The app opens a microphone anew that falls silent.
      try? self.listen()
    }
  }

  private func hush() {
    if let changes { NotificationCenter.default.removeObserver(changes) }
    changes = nil
    engine?.inputNode.removeTap(onBus: 0)
    engine?.stop()
    engine = nil
  }

  private func tell(_ buffer: AVAudioPCMBuffer) {
    guard let samples = buffer.floatChannelData?[0], buffer.frameLength > 0 else { return }
    let size = Int(buffer.frameLength) * MemoryLayout<Float32>.size
    let sound: [String: Any] = [
      "data": NativeArrayBuffer.copy(of: samples, count: size),
      "sampleRate": buffer.format.sampleRate
    ]
    emit(event: "audioStreamBuffer", payload: sound)
  }

  override func sharedObjectWillRelease() {
    stop()
  }
}

private var bluetooth: AVAudioSession.CategoryOptions {
  #if compiler(>=6.2) // Xcode 26
    return .allowBluetoothHFP
  #else
    return .allowBluetooth
  #endif
}

private final class NoMicrophoneException: Exception {
  override var reason: String {
    "There is no microphone that the app may use"
  }
}
