import { useEffect, useRef } from 'react';
import { atomStore, configAtom } from '@/core/state';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

const DEFAULT_WAIT_SECONDS = 3;

const doNothing = () => undefined;

/**
 * In the reply mode "wait", requests the role's reply when the user has stopped typing for some
 * seconds. Returns a function that restarts this delay. Call the function for each keystroke.
 */
export function useRequestReplyAfterTyping(requestReply: () => void = doNothing): () => void {
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const callbacks = useStableCallbacks({ requestReply });
  useEffect(() => () => clearTimeout(timer.current), []);
  return () => {
    const { replyMode, waitTime } = atomStore.get(configAtom);
    if (replyMode !== 'wait') return;
    clearTimeout(timer.current);
    timer.current = setTimeout(callbacks.requestReply, (waitTime || DEFAULT_WAIT_SECONDS) * 1000);
  };
}
