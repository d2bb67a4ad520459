import { Platform } from 'react-native';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { AudioOutputSelector } from './deviceTypes';
import { hasEarpiece } from './earpiece';
import { callAudioNativeModule } from '../audio/callAudioNativeModule';

/**
 * Sets the normal audio mode after a call. Ignores errors, because the next sound sets the audio
 * mode again.
 */
function returnToPlaybackAudioModeAfterCall(): void {
  endAudioMode('call').catch(() => undefined);
}

/** Exported only for tests. The app uses `createAudioOutputSelector`. */
export function createIphoneAudioOutputSelector(): AudioOutputSelector {
  let settingMode: Promise<void> | undefined;
  let isReleased = false;

  /** Sets the mode only once, because setting it again would silence an open microphone. */
  function setModeOnce(): Promise<void> {
    settingMode ??= setAudioMode('call').catch((error: unknown) => {
      settingMode = undefined;
      throw error;
    });
    return settingMode;
  }

  return {
    async setLoudspeaker(isOn) {
      if (isReleased) return;
      await setModeOnce();
      // If the call has ended in the meantime, do not turn the loudspeaker on.
      if (!isReleased) await callAudioNativeModule?.setLoudspeaker(isOn);
    },
    release() {
      isReleased = true;
      // Turn the loudspeaker off, because the native module would keep this setting after the call.
      callAudioNativeModule?.setLoudspeaker(false).catch(() => undefined);
      returnToPlaybackAudioModeAfterCall();
    },
  };
}

function createAndroidAudioOutputSelector(): AudioOutputSelector {
  let isLoudspeakerOn = false;
  let isReleased = false;

  async function updateRoute(): Promise<void> {
    if (isReleased) return;
    // Android plays the sound on connected Bluetooth headphones only if the loudspeaker is selected
    // instead of the earpiece.
    const hasHeadphones = !!callAudioNativeModule?.hasHeadphones();
    const isLoud = isLoudspeakerOn || !hasEarpiece || hasHeadphones;
    // Do not await `setLoudspeaker` before calling `setAudioMode`. If the user hung up in between,
    // `setAudioMode` would switch back to the audio mode for calls.
    await Promise.all([
      callAudioNativeModule?.setLoudspeaker(isLoud),
      setAudioMode(isLoud ? 'loudCall' : 'call'),
    ]);
  }

  // While this listener exists, the native module also holds the audio focus, so that other apps
  // pause their sound.
  const headphonesListener = callAudioNativeModule?.addListener('headphonesChange', () => {
    updateRoute().catch(() => undefined);
  });
  return {
    async setLoudspeaker(isOn) {
      isLoudspeakerOn = isOn;
      await updateRoute();
    },
    release() {
      isReleased = true;
      headphonesListener?.remove();
      // On Android, the loudspeaker can stay selected. The native module uses this setting only in
      // calls, and each call selects the loudspeaker or the earpiece first.
      returnToPlaybackAudioModeAfterCall();
    },
  };
}

export const createAudioOutputSelector =
  Platform.OS === 'ios' ? createIphoneAudioOutputSelector : createAndroidAudioOutputSelector;
