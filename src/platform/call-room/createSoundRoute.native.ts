import { Platform } from 'react-native';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { SoundRoute } from './deviceTypes';
import { hasEarpiece } from './earpiece';
import { nativeCallSound } from '../audio/nativeCallSound';

/** Ignores failures, because the call has ended and the next sound sets the mode again. */
function endCallAudioMode(): void {
  endAudioMode('call').catch(() => undefined);
}

/** Exported for tests. */
export function createIphoneSoundRoute(): SoundRoute {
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
      await setModeOnce();
      // If the call has ended in the meantime, do not turn the loudspeaker on.
      if (!isReleased) await nativeCallSound?.setLoudspeaker(isOn);
    },
    release() {
      isReleased = true;
      // On iPhones, the native module selects the loudspeaker until it is turned off. On Android,
      // its setting only applies to the sounds of a call.
      nativeCallSound?.setLoudspeaker(false).catch(() => undefined);
      endCallAudioMode();
    },
  };
}

function createAndroidSoundRoute(): SoundRoute {
  let isLoudspeakerOn = false;

  async function updateRoute(): Promise<void> {
    // If Bluetooth headphones are connected, select the loudspeaker: Android then plays the sound
    // on the headphones. While the earpiece is selected, Android ignores them.
    const hasHeadphones = !!nativeCallSound?.hasHeadphones();
    const isLoud = isLoudspeakerOn || !hasEarpiece || hasHeadphones;
    // Start both operations at the same time. Otherwise, the user could end the call in between,
    // and the second operation would leave the phone in call mode. Native functions run one after
    // another, so a later `release` always takes effect last.
    await Promise.all([
      nativeCallSound?.setLoudspeaker(isLoud),
      setAudioMode(isLoud ? 'loudCall' : 'call'),
    ]);
  }

  const headphonesListener = nativeCallSound?.addListener('headphonesChange', () => {
    updateRoute().catch(() => undefined);
  });
  return {
    async setLoudspeaker(isOn) {
      isLoudspeakerOn = isOn;
      await updateRoute();
    },
    release() {
      headphonesListener?.remove();
      endCallAudioMode();
    },
  };
}

export const createSoundRoute =
  Platform.OS === 'ios' ? createIphoneSoundRoute : createAndroidSoundRoute;
