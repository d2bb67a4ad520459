import { startTransition, useEffect, useState } from 'react';
import type { LocalMessage } from '@/model';
import { useIsFirstFramePainted } from '@/ui/kit/useIsFirstFramePainted';

const SAMPLE_SENDERS = ['user', 'assistant', 'user', 'assistant'] as const;
const sampleMessages = SAMPLE_SENDERS.map((role, index): LocalMessage => ({
  id: `sample-${index}`,
  role,
  content: '…',
  createdAt: 0,
  syncStatus: 'synced',
}));

/**
 * Whether sample messages have been rendered since the app started. Rendering them once is enough
 * to load the code of the message rows.
 */
let isWarmedUp = false;

/**
 * Returns sample messages for the hidden chat screen until they are painted. Rendering them loads
 * the code of the message rows, so that the first chat opens faster.
 */
export function useFakeMessagesToPreloadRows(
  isHiddenPreloadedScreen: boolean,
): LocalMessage[] | undefined {
  const [isRendering, setIsRendering] = useState(false);
  const isScreenPainted = useIsFirstFramePainted(isHiddenPreloadedScreen);
  const areSamplesPainted = useIsFirstFramePainted(isRendering);
  useEffect(() => {
    if (!isScreenPainted || isWarmedUp) return;
    isWarmedUp = areSamplesPainted;
    startTransition(() => setIsRendering(!areSamplesPainted));
  }, [isScreenPainted, areSamplesPainted]);
  return isRendering && isHiddenPreloadedScreen ? sampleMessages : undefined;
}
