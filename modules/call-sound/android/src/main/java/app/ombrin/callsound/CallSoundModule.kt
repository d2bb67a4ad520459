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

private val BLUETOOTH = setOf(
  AudioDeviceInfo.TYPE_BLUETOOTH_A2DP,
  AudioDeviceInfo.TYPE_HEARING_AID,
  AudioDeviceInfo.TYPE_BLE_HEADSET
)

private val WITH_A_CABLE = setOf(
  AudioDeviceInfo.TYPE_WIRED_HEADSET,
  AudioDeviceInfo.TYPE_WIRED_HEADPHONES,
  AudioDeviceInfo.TYPE_USB_HEADSET,
  AudioDeviceInfo.TYPE_USB_DEVICE
)

private val SPEECH_OF_A_CALL = AudioAttributes.Builder()
  .setUsage(C.USAGE_VOICE_COMMUNICATION)
  .setContentType(C.AUDIO_CONTENT_TYPE_SPEECH)
  .build()

/** A call's microphone. It also tells of headphones that Android passes over, those without a cable, and of phone calls. */
class CallSoundModule : Module() {
  private val context: Context
    get() = appContext.reactContext ?: throw Exceptions.ReactContextLost()

  private val audio: AudioManager
    get() = context.getSystemService(Context.AUDIO_SERVICE) as AudioManager

  /** Whether nobody holds the phone to the ear. */
  @Volatile
  private var isLoud = false

  @Volatile
  private var isInCall = false

  /** With it the screen is dark while a cheek lies on it, which would press buttons. Not every phone can tell. */
  private val cheekLock by lazy {
    val power = context.getSystemService(Context.POWER_SERVICE) as PowerManager
    val level = PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK
    if (power.isWakeLockLevelSupported(level)) power.newWakeLock(level, "ombrin:call") else null
  }

  /** What the role says. Only the main thread looks here, and what was let go leaves by itself. */
  private val sentences = Collections.newSetFromMap(WeakHashMap<ExoPlayer, Boolean>())

  private val watcher = object : AudioDeviceCallback() {
    override fun onAudioDevicesAdded(devices: Array<out AudioDeviceInfo>) = sendEvent("headphonesChange")

    override fun onAudioDevicesRemoved(devices: Array<out AudioDeviceInfo>) = sendEvent("headphonesChange")
  }

  override fun definition() = ModuleDefinition {
    Name("OmbrinCallSound")

    Events("headphonesChange")

    Function("hasHeadphones") {
      audio.getDevices(AudioManager.GET_DEVICES_OUTPUTS).any { it.type in BLUETOOTH }
    }

    Function("isPhoneInCall") {
      audio.mode == AudioManager.MODE_RINGTONE || audio.mode == AudioManager.MODE_IN_CALL
    }

    AsyncFunction("soundAsCall") { player: SharedRef<ExoPlayer> ->
      sentences.add(player.ref)
      followRoute(player.ref)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("setLoudspeaker") { isOn: Boolean ->
      isLoud = isOn
      sentences.forEach(::followRoute)
      guardScreen()
    }.runOnQueue(Queues.MAIN)

    Class(Microphone::class) {
      Constructor { Microphone(appContext) { isLoud } }

      AsyncFunction("start") { microphone: Microphone -> microphone.start() }

      Function("stop") { microphone: Microphone -> microphone.stop() }
    }

    // A call listens from its beginning to its end, and other apps pause for as long.
    OnStartObserving {
      isInCall = true
      audio.registerAudioDeviceCallback(watcher, Handler(Looper.getMainLooper()))
      @Suppress("DEPRECATION")
      audio.requestAudioFocus(null, AudioManager.STREAM_VOICE_CALL, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT)
    }

    OnStopObserving(::giveBack)

    // An app that starts anew in the middle of a call removes no listener.
    OnDestroy(::giveBack)
  }

  private fun giveBack() {
    isInCall = false
    guardScreen()
    audio.unregisterAudioDeviceCallback(watcher)
    @Suppress("DEPRECATION")
    audio.abandonAudioFocus(null)
  }

  /** The app leads the sound anew whenever a headset comes or goes, and may still do so as the call ends. */
  @Synchronized
  private fun guardScreen() {
    val lock = cheekLock ?: return
    val isAtEar = isInCall && !isLoud &&
      audio.getDevices(AudioManager.GET_DEVICES_OUTPUTS).none { it.type in WITH_A_CABLE }
    if (isAtEar == lock.isHeld) return
    // A phone that is at the ear still stays dark until it is taken away.
    if (isAtEar) lock.acquire() else lock.release(PowerManager.RELEASE_FLAG_WAIT_FOR_NO_PROXIMITY)
  }

  /** At the ear the phone's keys change nothing but the volume of calls. */
  private fun followRoute(player: ExoPlayer) {
    val kind = if (isLoud) AudioAttributes.DEFAULT else SPEECH_OF_A_CALL
    if (player.audioAttributes == kind) return
    player.setAudioAttributes(kind, false)
    // It has ended, or it has failed or was let go.
    if (player.playbackState == Player.STATE_ENDED || player.playbackState == Player.STATE_IDLE) return
    // It has dropped what it had handed to the phone already, often the first words. So it goes back to
    // them, by a detour, as it would take no step to where it is.
    val position = player.currentPosition
    player.seekTo(position + 1)
    player.seekTo(position)
  }
}
