import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { atomStore, currentPlayingCustomVoiceAtom, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Plays one of the two sounds on the cloning screen: the recording or the cloned voice.
 *
 * `currentPlayingCustomVoiceAtom` decides which sound may play: it contains the URI of this sound,
 * or null. To stop a sound, change the atom. An effect then pauses the player.
 */
export function useCloningScreenAudioPlayer(uri: string) {
  const { play, pause, seekTo, ...playerState } = useAudioPlayer(uri, { downloadFirst: true });
  const { isPlaying, isLoaded, hasEnded } = playerState;
  const [allowedUri, setAllowedUri] = useAtom(currentPlayingCustomVoiceAtom);

  const mayPlay = allowedUri === uri;
  useEffect(() => {
    if (!mayPlay) pause();
  }, [mayPlay, pause]);

  const stop = useCallback(
    () => setAllowedUri((current) => (current === uri ? null : current)),
    [setAllowedUri, uri],
  );
  useEffect(() => {
    if (hasEnded) stop();
  }, [hasEnded, stop]);
  // React Navigation calls `stop` when the screen loses the focus.
  useFocusEffect(useCallback(() => stop, [stop]));

  async function start(fromStart: boolean): Promise<void> {
    setAllowedUri(uri);
    // Stop any voice clip of another screen, so that only one sound plays at a time.
    voicePlaybackChannel.stopAll();
    // Ignore errors: some devices refuse to change the audio mode, but still play the sound.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && fromStart) await seekTo(0);
    // While the code above was waiting, the user may have left the screen, or switched from the
    // recording to the cloned voice or back. Read the store, because `mayPlay` is outdated after an
    // `await`.
    if (atomStore.get(currentPlayingCustomVoiceAtom) === uri) play();
  }

  return {
    ...playerState,
    /** Without `fromStart`, a paused sound continues where it was paused. */
    toggle({ fromStart }: { fromStart: boolean }): void {
      if (isPlaying) stop();
      else runInBackground(start(fromStart || hasEnded), { module: 'voice', operation: 'play' });
    },
  };
}
