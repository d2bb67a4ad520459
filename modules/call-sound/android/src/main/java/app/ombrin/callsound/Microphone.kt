package app.ombrin.callsound

import android.media.AudioFormat
import android.media.AudioRecord
import android.media.MediaRecorder
import expo.modules.kotlin.AppContext
import expo.modules.kotlin.jni.NativeArrayBuffer
import expo.modules.kotlin.sharedobjects.SharedObject
import java.nio.ByteBuffer
import kotlin.concurrent.thread

private const val SAMPLE_RATE = 16_000
private const val CHANNELS = AudioFormat.CHANNEL_IN_MONO
private const val FORMAT = AudioFormat.ENCODING_PCM_FLOAT

/** Number of bytes for a tenth of a second of sound, at 4 bytes per sample. */
private const val CHUNK_BYTES = SAMPLE_RATE / 10 * 4

/** Records the user's voice during a call. `isLoudspeakerOn` may change while the microphone is open. */
class Microphone(appContext: AppContext, private val isLoudspeakerOn: () -> Boolean) : SharedObject(appContext) {
  private var recorder: AudioRecord? = null

  /**
   * The source to record from. Android plays sound through the earpiece only while an app records
   * from the source for calls. With the loudspeaker, use the normal source, because on many phones
   * the source for calls is too quiet for users who do not hold the phone to the ear.
   */
  private val audioSource
    get() = if (isLoudspeakerOn()) MediaRecorder.AudioSource.MIC else MediaRecorder.AudioSource.VOICE_COMMUNICATION

  /** Throws if the user has not allowed the use of the microphone. */
  @Synchronized
  fun start() {
    val newRecorder = open()
    thread { sendChunks(newRecorder) }
  }

  @Synchronized
  fun stop() {
    recorder?.release()
    recorder = null
  }

  private fun open(): AudioRecord {
    val size = maxOf(CHUNK_BYTES, AudioRecord.getMinBufferSize(SAMPLE_RATE, CHANNELS, FORMAT))
    val newRecorder = AudioRecord(audioSource, SAMPLE_RATE, CHANNELS, FORMAT, size)
    recorder = newRecorder
    newRecorder.startRecording()
    return newRecorder
  }

  /**
   * Opens the microphone again, to change its source. Returns null if the microphone was closed
   * meanwhile, or if opening it fails.
   */
  @Synchronized
  private fun reopen(old: AudioRecord): AudioRecord? {
    if (recorder !== old) return null
    old.release()
    return runCatching { open() }.getOrNull()
  }

  private fun sendChunks(firstRecorder: AudioRecord) {
    var current = firstRecorder
    while (true) {
      val chunk = ByteBuffer.allocateDirect(CHUNK_BYTES)
      // Stop at an incomplete chunk: the microphone was closed, or another app has taken it.
      // JavaScript restarts the microphone when it receives no more chunks.
      if (current.read(chunk, CHUNK_BYTES, AudioRecord.READ_BLOCKING) < CHUNK_BYTES) return
      emit("audioStreamBuffer", mapOf("data" to NativeArrayBuffer(chunk), "sampleRate" to SAMPLE_RATE))
      if (current.audioSource != audioSource) current = reopen(current) ?: return
    }
  }

  override fun sharedObjectDidRelease() {
    super.sharedObjectDidRelease()
    stop()
  }
}
