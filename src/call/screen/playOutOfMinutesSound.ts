import { Asset } from 'expo-asset';
import { createAudioPlayer, setAudioMode } from '@/platform/audio';

const endSoundAsset = require('../../../assets/call/ended.wav') as number;

/** Plays a short sound when the call minutes run out. Rejects if the sound cannot be played. */
export async function playOutOfMinutesSound(): Promise<void> {
  // Play the sound even if the audio mode cannot be set.
  await setAudioMode('playback').catch(() => undefined);
  // After an over-the-air update, the sound is only available as a local file, so prefer
  // `localUri`.
  const { localUri, uri } = Asset.fromModule(endSoundAsset);
  const player = createAudioPlayer(localUri ?? uri);
  player.subscribe(() => {
    const { hasEnded, hasFailed } = player.getState();
    if (hasEnded || hasFailed) player.release();
  });
  player.play();
}
