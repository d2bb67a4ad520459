import { Platform } from 'react-native';
import { endAudioMode, setAudioMode } from '../audio/device';
import type { SoundRoute } from './deviceTypes';
import { hasEarpiece } from './earpiece';
import { nativeCallSound } from './nativeCallSound';

const rest = (): void => void endAudioMode('call').catch(() => undefined);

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
  async function lead(): Promise<void> {
    // Beside the earpiece Android passes over headphones without a cable, and not beside the loudspeaker.
    const isAway = isLoud || !hasEarpiece || !!nativeCallSound?.hasHeadphones();
    // Both at once: a call that ended in between would leave the phone set to calls.
    await Promise.all([
      nativeCallSound?.setLoudspeaker(isAway),
      setAudioMode(isAway ? 'loudCall' : 'call'),
    ]);
  }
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
