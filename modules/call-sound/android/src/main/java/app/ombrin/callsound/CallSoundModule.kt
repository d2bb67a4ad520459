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

  /** While it is held the screen is dark whenever something lies on it. Not every phone can tell. */
  private val darkness by lazy {
    val power = context.getSystemService(Context.POWER_SERVICE) as PowerManager
    val level = PowerManager.PROXIMITY_SCREEN_OFF_WAKE_LOCK
    if (!power.isWakeLockLevelSupported(level)) return@lazy null
    power.newWakeLock(level, "ombrin:call").apply { setReferenceCounted(false) }
  }

  /** Whether nobody holds the phone to the ear. */
  @Volatile
  private var isLoud = false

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

    // Not for a call, which goes on at the ear.
    AsyncFunction("pauseWithHeadphones") { player: SharedRef<ExoPlayer> ->
      player.ref.setHandleAudioBecomingNoisy(true)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("setLoudspeaker") { isOn: Boolean ->
      isLoud = isOn
      sentences.forEach(::followRoute)
    }.runOnQueue(Queues.MAIN)

    AsyncFunction("darkenAtEar") { isOn: Boolean -> darkenAtEar(isOn) }

    Class(Microphone::class) {
      Constructor { Microphone(appContext) { isLoud } }

      AsyncFunction("start") { microphone: Microphone -> microphone.start() }

      Function("stop") { microphone: Microphone -> microphone.stop() }
    }

    // A call listens from its beginning to its end, and other apps pause for as long.
    OnStartObserving {
      audio.registerAudioDeviceCallback(watcher, Handler(Looper.getMainLooper()))
      @Suppress("DEPRECATION")
      audio.requestAudioFocus(null, AudioManager.STREAM_VOICE_CALL, AudioManager.AUDIOFOCUS_GAIN_TRANSIENT)
    }

    OnStopObserving(::giveBack)

    // An app that starts anew in the middle of a call gives nothing back.
    OnDestroy {
      darkenAtEar(false)
      giveBack()
    }
  }

  private fun darkenAtEar(isOn: Boolean) {
    // A phone that is at the ear still stays dark until it is taken away.
    if (isOn) darkness?.acquire() else darkness?.release(PowerManager.RELEASE_FLAG_WAIT_FOR_NO_PROXIMITY)
  }

  private fun giveBack() {
    audio.unregisterAudioDeviceCallback(watcher)
    @Suppress("DEPRECATION")
    audio.abandonAudioFocus(null)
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
