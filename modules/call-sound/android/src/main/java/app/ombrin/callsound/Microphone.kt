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

/** In bytes: a tenth of a second. */
private const val PIECE = SAMPLE_RATE / 10 * 4

/** What the user says in a call. */
class Microphone(appContext: AppContext, private val isLoud: () -> Boolean) : SharedObject(appContext) {
  private var recorder: AudioRecord? = null

  /**
   * Android leaves the earpiece to an app whose microphone is for calls. That one expects a mouth beside it,
   * and many phones hear hardly anybody with it who is further away.
   */
  private val source
    get() = if (isLoud()) MediaRecorder.AudioSource.MIC else MediaRecorder.AudioSource.VOICE_COMMUNICATION

  /** Without the user's permission it throws. */
  @Synchronized
  fun start() {
    val own = open()
    thread { listen(own) }
  }

  @Synchronized
  fun stop() {
    recorder?.release()
    recorder = null
  }

  private fun open(): AudioRecord {
    val size = maxOf(PIECE, AudioRecord.getMinBufferSize(SAMPLE_RATE, CHANNELS, FORMAT))
    val own = AudioRecord(source, SAMPLE_RATE, CHANNELS, FORMAT, size)
    recorder = own
    own.startRecording()
    return own
  }

  /** Nothing when it was closed meanwhile, or when there is none to be had. */
  @Synchronized
  private fun openAnew(old: AudioRecord): AudioRecord? {
    if (recorder !== old) return null
    old.release()
    return runCatching { open() }.getOrNull()
  }

  private fun listen(first: AudioRecord) {
    var own = first
    while (true) {
      val piece = ByteBuffer.allocateDirect(PIECE)
      // One that is closed or taken away brings no whole piece. The app opens anew what falls silent.
      if (own.read(piece, PIECE, AudioRecord.READ_BLOCKING) < PIECE) return
      emit("audioStreamBuffer", mapOf("data" to NativeArrayBuffer(piece), "sampleRate" to SAMPLE_RATE))
      if (own.audioSource != source) own = openAnew(own) ?: return
    }
  }

  override fun sharedObjectDidRelease() {
    super.sharedObjectDidRelease()
    stop()
  }
}
