import { useEffect, useEffectEvent, useState } from 'react';
import { getServerTime } from '@/core/api/serverTime';
import type { LocalMessage } from '@/model';

/**
 * Scrolls to the end when the user sends a message, also from another screen. `newest` is the newest
 * loaded message of the chat.
 */
export function useScrollToSentMessage(
  newest: LocalMessage | undefined,
  scrollToEnd: () => void,
): void {
  const [openedAt] = useState(getServerTime);
  const newestId = newest?.id;

  const scrollIfSentNow = useEffectEvent(() => {
    if (newest?.role !== 'user') return;
    // If the chat was opened at an old message, scrolling down loads newer messages. So `newest` can
    // also be an older message, even one that could not be uploaded.
    const isOlder = newest.createdAt <= openedAt;
    const isFromOtherDevice = newest.syncStatus === 'synced';
    if (!isOlder && !isFromOtherDevice) scrollToEnd();
  });
  useEffect(() => scrollIfSentNow(), [newestId]);
}
