import { useEffect, useMemo } from 'react';
import type { GenerateOptions } from '@/ai';
import { configAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';

/** Seconds. */
const DEFAULT_WAIT = 3;

type HandleGenerate = (options: GenerateOptions) => unknown;
type ReplyOptions = Pick<GenerateOptions, 'redPacketActivityId'>;

function createWaitTime(handleGenerate: HandleGenerate) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const generate = (message: LocalMessage, options?: ReplyOptions) =>
    void handleGenerate({ newMsgs: [message], ...options });

  const resetWaitTimer = () => clearTimeout(timer);
  const handleWaitBeforeGenerate = (message: LocalMessage, options?: ReplyOptions) => {
    const { replyMode, waitTime } = store.get(configAtom);
    if (replyMode !== 'wait') return;
    resetWaitTimer();
    timer = setTimeout(generate, (waitTime || DEFAULT_WAIT) * 1000, message, options);
  };
  return {
    resetWaitTimer,
    handleWaitBeforeGenerate,
  };
}

/** Has the role answer at once, or when the user has stopped writing for a while. */
export function useWaitTime(handleGenerate: HandleGenerate) {
  const waiting = useMemo(() => createWaitTime(handleGenerate), [handleGenerate]);
  useEffect(() => waiting.resetWaitTimer, [waiting]);
  return waiting;
}
