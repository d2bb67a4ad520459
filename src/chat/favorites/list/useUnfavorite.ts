import { useRef, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { FavoriteItem } from '@/model';
import { removeFavorite } from './removeFavorite';

/** Asks the user for confirmation, and then removes a favourite. */
export function useUnfavorite() {
  /** The favourite that the open dialog asks about. Undefined while the dialog is closed. */
  const [favoriteToRemove, setFavoriteToRemove] = useState<FavoriteItem>();
  /**
   * The message ids of favourites that are being removed on the server. Prevents a second request
   * if the user confirms again, in the same dialog or after reopening it.
   */
  const idsInProgress = useRef(new Set<string>());
  const ask: (item: FavoriteItem) => void = setFavoriteToRemove;

  const remove = async (item: FavoriteItem) => {
    const { messageId } = item;
    if (idsInProgress.current.has(messageId)) return;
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
