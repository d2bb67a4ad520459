import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { currentPlayingCustomVoiceAtom, store, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Ensures that only one sound plays on the cloning screen. `currentPlayingCustomVoiceAtom` contains
 * the URI of the sound that may play. When the atom changes, the previous sound pauses. The atom is
 * reset when the sound ends or another screen opens.
 *
 * Returns functions that allow this sound to play, pause it, and check whether it may still play.
 */
function useExclusivePlayback(uri: string, hasEnded: boolean, pause: () => void) {
  const [activeUri, setActiveUri] = useAtom(currentPlayingCustomVoiceAtom);
  const isActive = activeUri === uri;

  const pauseThisSound = useCallback(
    () => setActiveUri((current) => (current === uri ? null : current)),
    [setActiveUri, uri],
  );
  useEffect(() => {
    if (!isActive) pause();
  }, [isActive, pause]);
  useEffect(() => {
    if (hasEnded) pauseThisSound();
  }, [hasEnded, pauseThisSound]);
  // React Navigation calls `pauseThisSound` when the screen loses the focus.
  useFocusEffect(useCallback(() => pauseThisSound, [pauseThisSound]));

  return {
    pauseOtherSounds: () => setActiveUri(uri),
    pauseThisSound,
    // Read the store, since the component may not have rendered again after the last change.
    mayPlay: () => store.get(currentPlayingCustomVoiceAtom) === uri,
  };
}

/** Plays either the recording or the cloned voice on the cloning screen. */
export function useCloningScreenPlayer(uri: string) {
  const player = useAudioPlayer(uri, { downloadFirst: true });
  const { isPlaying, isLoaded, hasEnded, play, pause, seekTo } = player;
  const { pauseOtherSounds, pauseThisSound, mayPlay } = useExclusivePlayback(uri, hasEnded, pause);

  async function start(fromStart: boolean): Promise<void> {
    pauseOtherSounds();
    // Stop voice messages that are still playing in the chat below this screen.
    voicePlaybackChannel.stopAll();
    // Ignore errors: some devices refuse to change the audio mode, but still play the sound.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && fromStart) await seekTo(0);
    // The user may have started another sound in the meantime, so check whether this sound may
    // still play.
    if (mayPlay()) play();
  }

  return {
    ...player,
    /**
     * Pauses the sound if it is playing, and plays it otherwise. With `fromStart`, it starts at the
     * beginning. Without `fromStart`, it continues where it was paused.
     */
    toggle({ fromStart }: { fromStart: boolean }): void {
      if (isPlaying) {
        pauseThisSound();
        return;
      }
      runInBackground(start(fromStart || hasEnded), { module: 'voice', operation: 'play' });
    },
  };
}
