import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { logger } from '@/core/diagnostics';
import { useVoiceClipPlayer } from '@/platform/audio';

/**
 * Plays the sample of a voice. Stops when the user selects another voice or the screen loses the
 * focus.
 */
export function useVoiceSample(uri: string, isChosen: boolean) {
  const { isPlaying, isLoading, toggle, pause } = useVoiceClipPlayer(uri, 'voice-sample-');

  const stop = useCallback(() => {
    try {
      pause();
    } catch (error) {
      logger.error('Failed to pause player:', error);
    }
  }, [pause]);
  useEffect(() => {
    if (!isChosen) stop();
  }, [isChosen, stop]);
  // React Navigation calls `stop` when the screen loses focus.
  useFocusEffect(useCallback(() => stop, [stop]));

  return {
    isPlaying,
    isWaiting: isLoading,
    /**
     * Pauses the sample if it is playing, or else plays it from the start. Returns whether the
     * sample is now playing.
     */
    toggle: (): boolean => (uri ? toggle() : false),
  };
}
