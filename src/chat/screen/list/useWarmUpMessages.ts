import { startTransition, useEffect, useState } from 'react';
import type { LocalMessage } from '@/model';
import { useIsPainted } from '@/ui/kit/useIsPainted';

const SENDERS = ['user', 'assistant', 'user', 'assistant'] as const;
const sampleMessages = SENDERS.map((role, index): LocalMessage => ({
  id: `sample-${index}`,
  role,
  content: '…',
  createdAt: 0,
  syncStatus: 'synced',
}));

/** Whether any screen has already rendered the sample messages since the app started. */
let isWarmedUp = false;

/**
 * Returns sample messages for the chat screen that is prepared in the background, until they are
 * painted once. That loads all code that rows need, so that the first chat after a start opens as
 * fast as later ones.
 */
export function useWarmUpMessages(isPreparedScreen: boolean): LocalMessage[] | undefined {
  const [isRendering, setIsRendering] = useState(false);
  const isScreenPainted = useIsPainted(isPreparedScreen);
  const areSamplesPainted = useIsPainted(isRendering);
  useEffect(() => {
    if (!isScreenPainted || isWarmedUp) return;
    isWarmedUp = areSamplesPainted;
    startTransition(() => setIsRendering(!areSamplesPainted));
  }, [isScreenPainted, areSamplesPainted]);
  return isRendering && isPreparedScreen ? sampleMessages : undefined;
}
