import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { currentPlayingCustomVoiceAtom, store, useAtom } from '@/core/state';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/** A sound of the cloning screen, which pauses when the other one plays or the screen is covered. */
export function useTakingTurns(uri: string) {
  const player = useAudioPlayer(uri, { downloadFirst: true });
  const { isPlaying, isLoaded, hasEnded, play, pause, seekTo } = player;
  const [current, setCurrent] = useAtom(currentPlayingCustomVoiceAtom);
  const isItsTurn = current === uri;

  const giveWay = useCallback(
    () => setCurrent((now) => (now === uri ? null : now)),
    [setCurrent, uri],
  );
  useEffect(() => {
    if (!isItsTurn) pause();
  }, [isItsTurn, pause]);
  useEffect(() => {
    if (hasEnded) giveWay();
  }, [hasEnded, giveWay]);
  useFocusEffect(useCallback(() => giveWay, [giveWay]));

  async function start(fromStart: boolean): Promise<void> {
    setCurrent(uri);
    // Nor does a message in the chat below go on.
    voicePlaybackChannel.stopAll();
    // Not every device can say what its sound is for.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded && fromStart) await seekTo(0);
    if (store.get(currentPlayingCustomVoiceAtom) === uri) play();
  }

  return {
    ...player,
    /** Pauses, or plays: from the beginning, or from where it was paused. */
    toggle(from: 'start' | 'pause'): void {
      if (isPlaying) giveWay();
      else void start(from === 'start' || hasEnded);
    },
  };
}
