import { Platform } from 'react-native';
import { setAudioMode } from '../audio/device';
import type { SoundRoute } from './deviceTypes';
import { nativeCallSound } from './nativeCallSound';

const rest = (): void => void setAudioMode('playback').catch(() => undefined);

function createIphoneRoute(): SoundRoute {
  let isForCall = false;
  return {
    async lead(toLoudspeaker) {
      // Only once: it would silence a microphone that is open.
      if (!isForCall) await setAudioMode('call');
      isForCall = true;
      await nativeCallSound?.setLoudspeaker(toLoudspeaker);
    },
    end() {
      nativeCallSound?.setLoudspeaker(false).catch(() => undefined);
      rest();
    },
  };
}

function createAndroidRoute(): SoundRoute {
  let isLoud = false;
  const lead = async () => {
    // Beside the earpiece Android passes over headphones without a cable, and not beside the loudspeaker.
    const isAway = isLoud || !!nativeCallSound?.hasHeadphones();
    await nativeCallSound?.setLoudspeaker(isAway);
    await setAudioMode(isAway ? 'loudCall' : 'call');
  };
  const changes = nativeCallSound?.addListener('headphonesChange', () => {
    lead().catch(() => undefined);
  });
  return {
    lead(toLoudspeaker) {
      isLoud = toLoudspeaker;
      return lead();
    },
    end() {
      changes?.remove();
      rest();
    },
  };
}

export const createSoundRoute = Platform.OS === 'ios' ? createIphoneRoute : createAndroidRoute;
