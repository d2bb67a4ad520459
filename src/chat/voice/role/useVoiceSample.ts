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
  // React Navigation calls this cleanup function when the screen loses focus.
  useFocusEffect(useCallback(() => stop, [stop]));

  return {
    isPlaying,
    isWaiting: isLoading,
    /** Pauses the sample, or plays it from its start. Returns whether the sample is playing now. */
    toggle: (): boolean => (uri ? toggle() : false),
  };
}
