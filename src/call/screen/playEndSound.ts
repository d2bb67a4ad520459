import { Asset } from 'expo-asset';
import { createAudioPlayer, setAudioMode } from '@/platform/audio';

const sound = require('../../../assets/call/ended.wav') as number;

/** Two falling tones, for a call that ends by itself. Nothing is lost when they cannot be heard. */
export async function playEndSound(): Promise<void> {
  await setAudioMode('playback').catch(() => undefined);
  const player = createAudioPlayer(Asset.fromModule(sound).uri);
  player.subscribe(() => {
    const { hasEnded, hasFailed } = player.getState();
    if (hasEnded || hasFailed) player.release();
  });
  player.play();
}
