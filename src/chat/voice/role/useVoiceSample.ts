import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { logger } from '@/core/diagnostics';
import { useVoiceClip } from '@/platform/audio';

/**
 * Plays the sample of a voice. The sample stops when another voice is chosen or the screen loses
 * focus.
 */
export function useVoiceSample(uri: string, isChosen: boolean) {
  const { isPlaying, isLoading, toggle, pause } = useVoiceClip(uri, 'voice-sample-');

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
  // The cleanup of a focus effect runs when the screen loses the focus.
  useFocusEffect(useCallback(() => stop, [stop]));

  return {
    isPlaying,
    isWaiting: isLoading,
    /** Pauses the sample or plays it from the beginning. Returns whether the sample plays now. */
    toggle: (): boolean => (uri ? toggle() : false),
  };
}
