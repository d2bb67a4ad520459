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
 * Whether sample messages were rendered since the app started. Rendering them once is enough to
 * load the code of the message rows.
 */
let isWarmedUp = false;

/**
 * Returns sample messages for the hidden chat screen that the app renders in advance. Rendering the
 * samples loads the code of the message rows, so that the first chat opens as fast as later ones.
 * Returns undefined once the samples have been painted, and on all other screens.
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
