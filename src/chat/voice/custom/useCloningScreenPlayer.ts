import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { currentPlayingCustomVoiceAtom, store, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Plays a sound of the cloning screen, which has two: the recording and the cloned voice. A sound
 * pauses when the other one starts or another screen opens.
 */
export function useCloningScreenPlayer(uri: string) {
  const player = useAudioPlayer(uri, { downloadFirst: true });
  const { isPlaying, isLoaded, hasEnded, play, pause, seekTo } = player;
  const [activeUri, setActiveUri] = useAtom(currentPlayingCustomVoiceAtom);
  const isActive = activeUri === uri;

  const deactivate = useCallback(
    () => setActiveUri((current) => (current === uri ? null : current)),
    [setActiveUri, uri],
  );
  useEffect(() => {
    if (!isActive) pause();
  }, [isActive, pause]);
  useEffect(() => {
    if (hasEnded) deactivate();
  }, [hasEnded, deactivate]);
  // The cleanup of a focus effect runs when the screen loses the focus.
  useFocusEffect(useCallback(() => deactivate, [deactivate]));

  async function start(isFromStart: boolean): Promise<void> {
    setActiveUri(uri);
    // A voice message of the chat below this screen may still be playing.
    voicePlaybackChannel.stopAll();
    // Some devices refuse the audio mode, but play the sound nevertheless.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && isFromStart) await seekTo(0);
    // The other sound may have started meanwhile.
    if (store.get(currentPlayingCustomVoiceAtom) === uri) play();
  }

  return {
    ...player,
    /** Pauses the sound, or plays it from its start or from where it was paused. */
    toggle(from: 'start' | 'pause'): void {
      if (isPlaying) {
        deactivate();
        return;
      }
      runInBackground(start(from === 'start' || hasEnded), { module: 'voice', operation: 'play' });
    },
  };
}
