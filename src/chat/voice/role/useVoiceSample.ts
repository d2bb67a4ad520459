import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { logger } from '@/core/diagnostics';
import { useVoiceClip } from '@/platform/audio';

/** The sample of a voice. It sounds only while its voice is the chosen one and the screen in view. */
export function useVoiceSample(uri: string, isChosen: boolean) {
  const { isPlaying, isWaiting, toggle, pause } = useVoiceClip(uri, 'voice-sample-');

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
  useFocusEffect(useCallback(() => stop, [stop]));

  return {
    isPlaying,
    isWaiting,
    /** Pauses, or plays from the beginning; true when it does the latter. */
    toggle: () => !!uri && toggle(),
  };
}
