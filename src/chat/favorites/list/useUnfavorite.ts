import { useCallback, useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { FavoriteItem } from '@/model';
import { removeFavorite } from './removeFavorite';

/** The min time between two presses. Presses that follow more quickly are ignored. */
const MIN_PRESS_INTERVAL_MS = 1000;

/**
 * Returns a function that limits how often a button reacts. Call the function for each press: it
 * returns whether to handle the press.
 */
function usePressThrottle(): () => boolean {
  const lastPressAt = useRef(-Infinity);
  return useCallback(() => {
    const now = performance.now();
    if (now - lastPressAt.current < MIN_PRESS_INTERVAL_MS) return false;
    lastPressAt.current = now;
    return true;
  }, []);
}

/** Asks the user for confirmation, and then removes a favourite. */
export function useUnfavorite() {
  /** The favourite that the open dialog asks about. Undefined while the dialog is closed. */
  const [favoriteToRemove, setFavoriteToRemove] = useState<FavoriteItem>();
  /**
   * The message ids of favourites that are being removed on the server. Prevents a second request
   * if the user presses the button again.
   */
  const idsInProgress = useRef(new Set<string>());
  // Ignore double presses on the button that opens the dialog, and on the button in the dialog.
  // Otherwise, a press while the dialog is closing would send the removal a second time.
  const canAsk = usePressThrottle();
  const canConfirm = usePressThrottle();

  const ask = useCallback(
    (item: FavoriteItem) => {
      if (canAsk()) setFavoriteToRemove(item);
    },
    [canAsk],
  );

  const remove = async (item: FavoriteItem) => {
    const { messageId } = item;
    if (idsInProgress.current.has(messageId) || !canConfirm()) return;
    if (item.cid) sensorTrack.click('cancel_collect_click', { content_info: { id: messageId } });
    idsInProgress.current.add(messageId);
    try {
      await removeFavorite(item);
    } finally {
      idsInProgress.current.delete(messageId);
      // Close the dialog, unless it is now open for another favourite.
      setFavoriteToRemove((current) => (current?.messageId === messageId ? undefined : current));
    }
  };

  return {
    isAsking: favoriteToRemove !== undefined,
    ask,
    cancel: () => setFavoriteToRemove(undefined),
    confirm: () => {
      if (favoriteToRemove) void remove(favoriteToRemove);
    },
  };
}
