import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { atomStore, currentPlayingCustomVoiceAtom, useAtomValue } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Plays one of the two sounds on the cloning screen: the recording or the cloned voice. Starting one
 * sound pauses the other. Leaving the screen pauses both.
 */
export function useCloningScreenAudioPlayer(uri: string) {
  const { play, pause, seekTo, ...playerState } = useAudioPlayer(uri, { downloadFirst: true });
  const { isPlaying, isLoaded, hasEnded } = playerState;

  // The atom contains the URI of the sound that was started last.
  const isStarted = useAtomValue(currentPlayingCustomVoiceAtom) === uri;
  useEffect(() => {
    if (!isStarted) pause();
  }, [isStarted, pause]);

  const stop = useCallback(() => {
    pause();
    atomStore.set(currentPlayingCustomVoiceAtom, (current) => (current === uri ? null : current));
  }, [pause, uri]);
  // React Navigation calls `stop` when the screen loses focus.
  useFocusEffect(useCallback(() => stop, [stop]));

  async function start(fromStart: boolean): Promise<void> {
    atomStore.set(currentPlayingCustomVoiceAtom, uri);
    // Stop any voice clip of another screen, so that only one sound plays at a time.
    voicePlaybackChannel.stopAll();
    // Ignore errors: some devices refuse to change the audio mode, but still play the sound.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && fromStart) await seekTo(0);
    // Do not play if the user has meanwhile left the screen or started another sound on it.
    const isStillWanted = atomStore.get(currentPlayingCustomVoiceAtom) === uri;
    if (isStillWanted) play();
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
