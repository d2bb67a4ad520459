import { Platform } from 'react-native';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { SoundRoute } from './deviceTypes';
import { hasEarpiece } from './earpiece';
import { nativeCallSound } from './nativeCallSound';

function endCallMode(): void {
  endAudioMode('call').catch(() => undefined);
}

function createIphoneRoute(): SoundRoute {
  let isModeSet = false;
  return {
    async setLoudspeaker(isOn) {
      // Setting the mode again would silence an open microphone.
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
    // Android ignores Bluetooth headphones when the earpiece is selected, but not when the
    // loudspeaker is.
    const hasHeadphones = !!nativeCallSound?.hasHeadphones();
    const isLoud = isLoudspeakerOn || !hasEarpiece || hasHeadphones;
    // Start both at once. If the call ended between them, the second would leave the phone in call
    // mode.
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
