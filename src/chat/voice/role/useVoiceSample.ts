import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { logger } from '@/core/diagnostics';
import { setAudioMode, useAudioPlayer, voicePlaybackChannel } from '@/platform/audio';

/** The sample of a voice. It sounds only while its voice is the chosen one and the screen in view. */
export function useVoiceSample(uri: string, isChosen: boolean) {
  const { isPlaying, isLoaded, hasFailed, play, pause, seekTo } = useAudioPlayer(uri, {
    downloadFirst: true,
  });
  const isWanted = useRef(false);

  const stop = useCallback(() => {
    isWanted.current = false;
    try {
      // One that still loads would begin later.
      pause();
    } catch (error) {
      logger.error('Failed to pause player:', error);
    }
  }, [pause]);
  useEffect(() => {
    if (!isChosen) stop();
  }, [isChosen, stop]);
  useFocusEffect(useCallback(() => stop, [stop]));

  async function start(): Promise<void> {
    isWanted.current = true;
    // Nor does a message in the chat below go on.
    voicePlaybackChannel.stopAll();
    // Not every device can say what its sound is for.
    await setAudioMode('playback').catch(() => undefined);
    if (isLoaded) await seekTo(0);
    if (isWanted.current) play();
  }

  return {
    isPlaying,
    /** Nothing is to be waited for any more. */
    isReady: isLoaded || hasFailed,
    /** Pauses, or plays from the beginning; true when it does the latter. */
    toggle(): boolean {
      if (isPlaying) stop();
      else if (!hasFailed) void start();
      return !isPlaying && !hasFailed;
    },
  };
}
