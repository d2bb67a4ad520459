import { useEffect, useRef } from 'react';
import { configAtom, store } from '@/core/state';
import { useSteadyHandlers } from '@/ui/kit/useSteadyHandlers';
import type { ChatBarProps } from '../types';

const USUAL_SECONDS = 3;

/**
 * In the reply mode "wait" the role answers once the user has stopped writing. Returns what notes
 * that the user goes on.
 */
export function useTypingPause({
  handleGenerate,
}: Pick<ChatBarProps, 'handleGenerate'>): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { end } = useSteadyHandlers({ end: () => handleGenerate?.() });
  useEffect(() => () => clearTimeout(timer.current), []);
  return () => {
    const { replyMode, waitTime } = store.get(configAtom);
    if (replyMode !== 'wait') return;
    clearTimeout(timer.current);
    timer.current = setTimeout(end, (waitTime || USUAL_SECONDS) * 1000);
  };
}
