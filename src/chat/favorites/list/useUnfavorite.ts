import { useCallback, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { FavoriteItem } from '@/model';
import { removeFavorite } from './removeFavorite';

const PAUSE_MS = 1000;

/** Lets one call through and drops those that follow within a second. */
function createGate(): () => boolean {
  let last = -Infinity;
  return () => {
    const now = performance.now();
    if (now - last < PAUSE_MS) return false;
    last = now;
    return true;
  };
}

/** Asks before a favorite is given up, and then gives up the very one that was asked about. */
export function useUnfavorite() {
  const [asked, setAsked] = useState<FavoriteItem>();
  const [mayAsk] = useState(createGate);
  const [mayConfirm] = useState(createGate);
  const underWay = useRef(new Set<string>());

  const ask = useCallback(
    (item: FavoriteItem) => {
      if (mayAsk()) setAsked(item);
    },
    [mayAsk],
  );
  const confirm = async (item: FavoriteItem) => {
    const { messageId } = item;
    if (!mayConfirm() || underWay.current.has(messageId)) return;
    if (item.cid) sensorTrack.click('cancel_collect_click', { content_info: { id: messageId } });
    underWay.current.add(messageId);
    await removeFavorite(item);
    underWay.current.delete(messageId);
    // Meanwhile the question may be about another one.
    setAsked((current) => (current?.messageId === messageId ? undefined : current));
  };

  return {
    asked,
    ask,
    cancel: () => setAsked(undefined),
    confirm: () => {
      if (asked) void confirm(asked);
    },
  };
}
