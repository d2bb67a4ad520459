import { useEffect, useEffectEvent, useState } from 'react';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';

/**
 * Scrolls to the end when the user sends a message, even from another screen. `newest` is the
 * newest loaded message of the chat.
 */
export function useScrollToSentMessage(
  newest: LocalMessage | undefined,
  scrollToEnd: () => void,
): void {
  const [openedAt] = useState(getServerTime);
  const newestId = newest?.id;

  const scrollIfSentNow = useEffectEvent(() => {
    if (newest?.role !== 'user') return;
    // Scrolling down can load more messages, so `newest` may be an old message. Check the time as
    // well as `syncStatus`, because an old message that has failed to upload is not "synced".
    const isOlder = newest.createdAt <= openedAt;
    const isFromOtherDevice = newest.syncStatus === 'synced';
    if (!isOlder && !isFromOtherDevice) scrollToEnd();
  });
  useEffect(() => scrollIfSentNow(), [newestId]);
}
