import { Platform } from 'react-native';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { SoundRoute } from './deviceTypes';
import { hasEarpiece } from './earpiece';
import { nativeCallSound } from './nativeCallSound';

/** Ignores failures, because the call has ended and the next sound sets the mode again. */
function endCallMode(): void {
  endAudioMode('call').catch(() => undefined);
}

function createIphoneRoute(): SoundRoute {
  let isModeSet = false;
  return {
    async setLoudspeaker(isOn) {
      // Set the mode only once, because setting it again would silence an open microphone. If this
      // function runs twice at the same time, both runs set the mode, but still before the
      // microphone opens, because native functions run one after another.
      if (!isModeSet) await setAudioMode('call');
      isModeSet = true;
      await nativeCallSound?.setLoudspeaker(isOn);
    },
    release() {
      nativeCallSound?.setLoudspeaker(false).catch(() => undefined);
      endCallMode();
    },
  };
}

function createAndroidRoute(): SoundRoute {
  let isLoudspeakerOn = false;

  async function updateRoute(): Promise<void> {
    // Android ignores Bluetooth headphones if the earpiece is selected, but not if the loudspeaker
    // is selected.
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
      endCallMode();
    },
  };
}

export const createSoundRoute = Platform.OS === 'ios' ? createIphoneRoute : createAndroidRoute;
