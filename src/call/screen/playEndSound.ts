import { Asset } from 'expo-asset';
import { createAudioPlayer, setAudioMode } from '@/platform/audio';

const sound = require('../../../assets/call/ended.wav') as number;

/** Two falling tones, for a call that ends by itself. Nothing is lost when they cannot be heard. */
export async function playEndSound(): Promise<void> {
  await setAudioMode('playback').catch(() => undefined);
  // An update of the app brings it as a file, which has no other address.
  const { localUri, uri } = Asset.fromModule(sound);
  const player = createAudioPlayer(localUri ?? uri);
  player.subscribe(() => {
    const { hasEnded, hasFailed } = player.getState();
    if (hasEnded || hasFailed) player.release();
  });
  player.play();
}
