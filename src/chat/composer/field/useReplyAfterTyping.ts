import { useEffect, useRef } from 'react';
import { configAtom, store } from '@/core/state';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import type { ChatBarProps } from '../types';

const DEFAULT_WAIT_SECONDS = 3;

/**
 * In the reply mode "wait", the role replies only when the user has stopped typing for some time.
 * Returns a function to call for each keystroke, which restarts the timer.
 */
export function useReplyAfterTyping({
  handleGenerate,
}: Pick<ChatBarProps, 'handleGenerate'>): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const { requestReply } = useStableCallbacks({ requestReply: () => handleGenerate?.() });
  useEffect(() => () => clearTimeout(timer.current), []);
  return () => {
    const { replyMode, waitTime } = store.get(configAtom);
    if (replyMode !== 'wait') return;
    clearTimeout(timer.current);
    timer.current = setTimeout(requestReply, (waitTime || DEFAULT_WAIT_SECONDS) * 1000);
  };
}
