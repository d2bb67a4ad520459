import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { currentPlayingCustomVoiceAtom, store, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Plays either the recording or the cloned voice on the cloning screen. Pauses when the other sound
 * starts or another screen opens.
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
  // React Navigation calls `deactivate` when the screen loses the focus.
  useFocusEffect(useCallback(() => deactivate, [deactivate]));

  async function start(isFromStart: boolean): Promise<void> {
    setActiveUri(uri);
    // Stop voice messages that are still playing in the chat below this screen.
    voicePlaybackChannel.stopAll();
    // Ignore errors: some devices refuse to change the audio mode, but still play the sound.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && isFromStart) await seekTo(0);
    // Do not play this sound if the user has started the other sound in the meantime.
    if (store.get(currentPlayingCustomVoiceAtom) === uri) play();
  }

  return {
    ...player,
    /**
     * Pauses the sound if it is playing. If not, plays the sound. `from` decides whether it plays
     * from its start or from the position where it was paused.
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
