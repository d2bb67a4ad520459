package app.ombrin.callsound

import android.content.Context
import android.media.AudioDeviceCallback
import android.media.AudioDeviceInfo
import android.media.AudioManager
import android.os.Handler
import android.os.Looper
import expo.modules.kotlin.exception.Exceptions
import expo.modules.kotlin.modules.Module
import expo.modules.kotlin.modules.ModuleDefinition

private val BLUETOOTH = setOf(
  AudioDeviceInfo.TYPE_BLUETOOTH_A2DP,
  AudioDeviceInfo.TYPE_HEARING_AID,
  AudioDeviceInfo.TYPE_BLE_HEADSET
)

/** Tells of headphones that Android passes over in a call, those without a cable, and of phone calls. */
class CallSoundModule : Module() {
  private val audio: AudioManager
    get() {
      val context = appContext.reactContext ?: throw Exceptions.ReactContextLost()
      return context.getSystemService(Context.AUDIO_SERVICE) as AudioManager
    }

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

    OnStartObserving {
      audio.registerAudioDeviceCallback(watcher, Handler(Looper.getMainLooper()))
    }

    OnStopObserving {
      audio.unregisterAudioDeviceCallback(watcher)
    }
  }
}
