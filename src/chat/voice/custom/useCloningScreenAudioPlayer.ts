import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { runInBackground } from '@/core/diagnostics';
import { atomStore, currentPlayingCustomVoiceAtom, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/**
 * Plays one of the two sounds on the cloning screen: the recording or the cloned voice.
 * `currentPlayingCustomVoiceAtom` contains the URI of the sound that is playing, so that starting
 * one sound pauses the other.
 */
export function useCloningScreenAudioPlayer(uri: string) {
  const player = useAudioPlayer(uri, { downloadFirst: true });
  const { isPlaying, isLoaded, hasEnded, play, pause, seekTo } = player;
  const [playingUri, setPlayingUri] = useAtom(currentPlayingCustomVoiceAtom);

  const stop = useCallback(() => {
    pause();
    setPlayingUri((current) => (current === uri ? null : current));
  }, [pause, setPlayingUri, uri]);

  const hasOtherStarted = playingUri !== uri;
  useEffect(() => {
    if (hasOtherStarted) pause();
  }, [hasOtherStarted, pause]);
  useEffect(() => {
    if (hasEnded) stop();
  }, [hasEnded, stop]);
  // React Navigation calls `stop` when the screen loses the focus.
  useFocusEffect(useCallback(() => stop, [stop]));

  async function start(fromStart: boolean): Promise<void> {
    setPlayingUri(uri);
    // Stop voice messages that are still playing in the chat below this screen.
    voicePlaybackChannel.stopAll();
    // Ignore errors: some devices refuse to change the audio mode, but still play the sound.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && fromStart) await seekTo(0);
    // While the code above was waiting, the user may have started another sound or left the screen.
    // Read the store, because `playingUri` is outdated after an `await`.
    if (atomStore.get(currentPlayingCustomVoiceAtom) === uri) play();
  }

  return {
    ...player,
    /**
     * Pauses the sound if it is playing, and plays it otherwise. With `fromStart`, it starts at the
     * beginning. Without `fromStart`, it continues where it was paused.
     */
    toggle({ fromStart }: { fromStart: boolean }): void {
      if (isPlaying) stop();
      else runInBackground(start(fromStart || hasEnded), { module: 'voice', operation: 'play' });
    },
  };
}
