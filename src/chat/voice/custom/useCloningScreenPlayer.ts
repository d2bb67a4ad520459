import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { currentPlayingCustomVoiceAtom, store, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Plays one of the two sounds of the cloning screen: the recording or the cloned voice. Pauses when
 * the other sound starts or another screen opens.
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
  // React Navigation calls this cleanup function when the screen loses focus.
  useFocusEffect(useCallback(() => deactivate, [deactivate]));

  async function start(isFromStart: boolean): Promise<void> {
    setActiveUri(uri);
    // Stop a voice message from the chat below this screen.
    voicePlaybackChannel.stopAll();
    // Some devices refuse the audio mode, but play the sound without it.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && isFromStart) await seekTo(0);
    // Do not play if the other sound was started meanwhile.
    if (store.get(currentPlayingCustomVoiceAtom) === uri) play();
  }

  return {
    ...player,
    /**
     * Pauses the sound, or plays it. `from` says whether it plays from its start or from where it
     * was paused.
     */
    toggle(from: 'start' | 'pause'): void {
      if (isPlaying) {
        deactivate();
        return;
      }
      runInBackground(start(from === 'start' || hasEnded), { module: 'voice', operation: 'play' });
    },
  };
}
