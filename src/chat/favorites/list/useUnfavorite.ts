import { useCallback, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { FavoriteItem } from '@/model';
import { removeFavorite } from './removeFavorite';

const MIN_INTERVAL_MS = 1000;

/**
 * Creates a function that returns whether an action may run. Returns true at most once per second.
 */
function createThrottle(): () => boolean {
  let allowedAt = -Infinity;
  return () => {
    const now = performance.now();
    if (now - allowedAt < MIN_INTERVAL_MS) return false;
    allowedAt = now;
    return true;
  };
}

/** Asks the user for confirmation, and then removes a favourite. */
export function useUnfavorite() {
  /** The favourite that the open dialog asks about. Undefined while the dialog is closed. */
  const [favoriteToRemove, setFavoriteToRemove] = useState<FavoriteItem>();
  const [canAsk] = useState(createThrottle);
  const [canConfirm] = useState(createThrottle);
  /** The message ids of favourites that are being removed on the server. */
  const idsInProgress = useRef(new Set<string>());

  const ask = useCallback(
    (item: FavoriteItem) => {
      if (canAsk()) setFavoriteToRemove(item);
    },
    [canAsk],
  );
  const remove = async (item: FavoriteItem) => {
    const { messageId } = item;
    if (!canConfirm() || idsInProgress.current.has(messageId)) return;
    if (item.cid) sensorTrack.click('cancel_collect_click', { content_info: { id: messageId } });
    idsInProgress.current.add(messageId);
    try {
      await removeFavorite(item);
    } finally {
      idsInProgress.current.delete(messageId);
      // Close the dialog, unless the user has opened it for another favourite in the meantime.
      setFavoriteToRemove((current) => (current?.messageId === messageId ? undefined : current));
    }
  };

  return {
    asked: favoriteToRemove,
    ask,
    cancel: () => setFavoriteToRemove(undefined),
    confirm: () => {
      if (favoriteToRemove) void remove(favoriteToRemove);
    },
  };
}
