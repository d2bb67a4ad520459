package app.ombrin.callsound

import android.content.Context
import android.media.AudioDeviceCallback
import android.media.AudioDeviceInfo
import android.media.AudioManager
import android.os.Handler
import android.os.Looper
import android.os.PowerManager
import androidx.media3.common.AudioAttributes
import androidx.media3.common.C
import androidx.media3.common.Player
import androidx.media3.exoplayer.ExoPlayer
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.functions.Queues
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition
import expo.modules.kotlin.sharedobjects.SharedRef
import java.util.Collections
import java.util.WeakHashMap

private val BLUETOOTH_HEADPHONES = setOf(
  AudioDeviceInfo.TYPE_BLUETOOTH_A2DP,
  AudioDeviceInfo.TYPE_HEARING_AID,
  AudioDeviceInfo.TYPE_BLE_HEADSET
)

private val CALL_SPEECH = AudioAttributes.Builder()
  .setUsage(C.USAGE_VOICE_COMMUNICATION)
  .setContentType(C.AUDIO_CONTENT_TYPE_SPEECH)
  .build()

/**
 * The sound of calls: the microphone, the choice between earpiece and loudspeaker, Bluetooth headphones,
 * phone calls, and turning the screen off at the ear.
 */
class CallSoundModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private val audioManager: AudioManager
    get() = context.getSystemService(Context.AUDIO_SERVICE) as AudioManager

  /**
   * While this lock is held, the phone turns its screen off whenever the proximity sensor is covered. Null on
   * phones without the sensor.
   */
  private val proximityLock by lazy {
    val powerManager = context.getSystemService(Context.POWER_SERVICE) as PowerManager
    val level = PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK
    if (!powerManager.isWakeLockLevelSupported(level)) return@lazy null
    powerManager.newWakeLock(level, "ombrin:call").apply { setReferenceCounted(false) }
  }

  /** False while the call uses the earpiece. */
  @Volatile
  private var isLoudspeakerOn = false

  /**
   * The players of the role's voice. Use this set only on the main thread. Released players are
   * removed automatically.
   */
  private val voicePlayers = Collections.newSetFromMap(WeakHashMap<ExoPlayer, Boolean>())

  private val deviceCallback = object : AudioDeviceCallback() {
    override fun onAudioDevicesAdded(devices: Array<out AudioDeviceInfo>) = sendEvent("headphonesChange")

    override fun onAudioDevicesRemoved(devices: Array<out AudioDeviceInfo>) = sendEvent("headphonesChange")
  }

  override fun definition() = ModuleDefinition {
    Name("OmbrinCallSound")

    Events("headphonesChange")

    Function("hasHeadphones") {
      audioManager.getDevices(AudioManager.GET_DEVICES_OUTPUTS).any { it.type in BLUETOOTH_HEADPHONES }
    }

    Function("isPhoneInCall") {
      audioManager.mode == AudioManager.MODE_RINGTONE || audioManager.mode == AudioManager.MODE_IN_CALL
    }

    AsyncFunction("soundAsCall") { player: SharedRef<ExoPlayer> ->
      voicePlayers.add(player.ref)
      updateAudioAttributes(player.ref)
    }.runOnQueue(Queues.MAIN)

    // Makes a sound pause when the headphones are disconnected. Not for the sounds of a call, which
    // continues without headphones.
    AsyncFunction("pauseWithHeadphones") { player: SharedRef<ExoPlayer> ->
      player.ref.setHandleAudioBecomingNoisy(true)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("setLoudspeaker") { isOn: Boolean ->
      isLoudspeakerOn = isOn
      voicePlayers.forEach(::updateAudioAttributes)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("darkenAtEar") { isOn: Boolean -> darkenAtEar(isOn) }

    Class(Microphone::class) {
      Constructor { Microphone(appContext) { isLoudspeakerOn } }

      AsyncFunction("start") { microphone: Microphone -> microphone.start() }

      Function("stop") { microphone: Microphone -> microphone.stop() }
    }

    // JavaScript has a listener during each call and each recording. Request the audio focus for
    // that time, so that other apps pause.
    OnStartObserving {
      audioManager.registerAudioDeviceCallback(deviceCallback, Handler(Looper.getMainLooper()))
      @Suppress("DEPRECATION")
      audioManager.requestAudioFocus(null, AudioManager.STREAM_VOICE_CALL, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT)
    }

    OnStopObserving(::stopObserving)

    // If JavaScript restarts during a call, it does not remove its listeners, so clean up here.
    OnDestroy {
      darkenAtEar(false)
      stopObserving()
    }
  }

  private fun darkenAtEar(isOn: Boolean) {
    // This flag keeps the screen off until the phone is taken away from the ear.
    if (isOn) proximityLock?.acquire() else proximityLock?.release(PowerManager.RELEASE_FLAG_WAIT_FOR_NO_PROXIMITY)
  }

  private fun stopObserving() {
    audioManager.unregisterAudioDeviceCallback(deviceCallback)
    @Suppress("DEPRECATION")
    audioManager.abandonAudioFocus(null)
  }

  /** Plays the role's voice as call audio on the earpiece, so that the volume keys control it. */
  private fun updateAudioAttributes(player: ExoPlayer) {
    val attributes = if (isLoudspeakerOn) AudioAttributes.DEFAULT else CALL_SPEECH
    if (player.audioAttributes == attributes) return
    player.setAudioAttributes(attributes, false)
    // Nothing is left to play if the sound has ended or failed, or if its player was released.
    if (player.playbackState == Player.STATE_ENDED || player.playbackState == Player.STATE_IDLE) return
    // The change has dropped the sound that was already buffered, often the first words, so seek to
    // the current position to play this sound again. The player ignores a seek to its current
    // position, so seek to another position first.
    val position = player.currentPosition
    player.seekTo(position + 1)
    player.seekTo(position)
  }
}
