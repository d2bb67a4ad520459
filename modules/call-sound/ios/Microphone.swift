import AVFoundation
import ExpoModulesCore

/// Records the user's voice during a call, while the role's voice can play.
final class Microphone: SharedObject {
  private let queue = DispatchQueue(label: "app.ombrin.microphone")
  private var isOpen = false
  private var engine: AVAudioEngine?
  private var configurationObserver: NSObjectProtocol?

  func start() throws {
    try queue.sync {
      let session = AVAudioSession.sharedInstance()
      guard session.recordPermission == .granted else { throw NoMicrophoneException() }
      isOpen = true
      // Set the category before the engine starts, because changing the category stops a running
      // engine. This category also allows playback on a Bluetooth headset.
      try session.setCategory(.playAndRecord, mode: .voiceChat, options: [bluetooth])
      try session.setActive(true)
      try? Loudspeaker.apply()
      try startEngine()
    }
  }

  func stop() {
    queue.sync {
      guard isOpen else { return }
      isOpen = false
      stopEngine()
      let session = AVAudioSession.sharedInstance()
      try? session.setMode(.default)
      try? session.setActive(false, options: .notifyOthersOnDeactivation)
    }
  }

  private func startEngine() throws {
    let engine = AVAudioEngine()
    let input = engine.inputNode
    let format = input.outputFormat(forBus: 0)
    // Without a microphone, `installTap` would crash the app.
    guard format.sampleRate > 0, format.channelCount > 0 else { throw NoMicrophoneException() }
    input.installTap(onBus: 0, bufferSize: AVAudioFrameCount(format.sampleRate / 10), format: format) {
      [weak self] buffer, _ in self?.send(buffer)
    }
    // Connecting or disconnecting a headset stops the engine. A new engine uses the current microphone.
    configurationObserver = NotificationCenter.default.addObserver(
      forName: .AVAudioEngineConfigurationChange, object: engine, queue: nil
    ) { [weak self] _ in
      self?.restartEngine()
    }
    self.engine = engine
    do {
      try engine.start()
    } catch {
      stopEngine()
      throw error
    }
  }

  private func restartEngine() {
    queue.async { [weak self] in
      guard let self, self.isOpen else { return }
      self.stopEngine()
      // Ignore errors: JavaScript restarts the microphone when it receives no more samples.
      try? self.startEngine()
    }
  }

  private func stopEngine() {
    if let configurationObserver { NotificationCenter.default.removeObserver(configurationObserver) }
    configurationObserver = nil
    engine?.inputNode.removeTap(onBus: 0)
    engine?.stop()
    engine = nil
  }

  private func send(_ buffer: AVAudioPCMBuffer) {
    guard let samples = buffer.floatChannelData?[0], buffer.frameLength > 0 else { return }
    let byteCount = Int(buffer.frameLength) * MemoryLayout<Float32>.size
    let payload: [String: Any] = [
      "data": NativeArrayBuffer.copy(of: samples, count: byteCount),
      "sampleRate": buffer.format.sampleRate
    ]
    emit(event: "audioStreamBuffer", payload: payload)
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
    "No microphone is available, or the user has not allowed its use"
  }
}
