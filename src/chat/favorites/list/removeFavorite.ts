import type { InfiniteData } from '@tanstack/react-query';
import { API_ERROR_TOAST, getServerError, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import type { FavoriteItem } from '@/model';
import { toast } from '@/platform/toast';
import {
  removeFavoriteByMessageId,
  unfavoriteMessage,
  type FavoritesPage,
} from '@/store/favorites';
import { recordMessageChanges } from '@/store/messages/recentChanges';

const queryKey = [queryKeys.favorites];

/**
 * Removes a favourite from the cached pages immediately, because fetching the pages again takes a
 * while.
 */
function removeFromCachedPages(messageId: string): void {
  queryClient.setQueriesData<InfiniteData<FavoritesPage>>(
    { queryKey },
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page) => ({
          ...page,
          favorites: page.favorites.filter(({ clientMessageId }) => clientMessageId !== messageId),
        })),
      },
  );
}

/**
 * Removes a favourite on the server and then on the device. Shows the user whether this has
 * succeeded. Never rejects.
 */
export async function removeFavorite({ cid, messageId }: FavoriteItem): Promise<void> {
  // Favourites from the server always have a `cid` (the id of the conversation), so this error
  // should never occur.
  if (!cid) {
    logger.error('Cannot unfavorite a message without a cid', { messageId });
    toast.error(i18n.t('取消收藏失败'));
    return;
  }
  const signal = getSessionSignal();
  try {
    await removeFavoriteFromServer(cid, messageId);
  } catch (error) {
    if (signal.aborted) return;
    logger.error('Failed to unfavorite:', error);
    showErrorToast(error, i18n.t('取消收藏失败'));
    return;
  }
  if (signal.aborted) return;
  removeFavoriteFromDevice(messageId);
  // The error toast of an earlier attempt has the same id, so the success toast replaces it.
  toast.success(i18n.t('已取消收藏'), API_ERROR_TOAST);
}

function removeFavoriteFromDevice(messageId: string): void {
  // Record the change of the message, so that a response that is still in flight does not overwrite
  // it with the old state.
  recordMessageChanges([messageId]);
  // Also remove the message from `favoritesAtom`, so that its menu in the chat offers to add it
  // again.
  removeFavoriteByMessageId(messageId);
  removeFromCachedPages(messageId);
  void queryClient.invalidateQueries({ queryKey });
}

/**
 * Removes a favourite on the server. Status 404 counts as a success: the message was deleted on
 * another device, so its favourite no longer exists.
 */
async function removeFavoriteFromServer(cid: string, messageId: string): Promise<void> {
  try {
    await unfavoriteMessage(cid, messageId);
  } catch (error) {
    if (getServerError(error).status !== 404) throw error;
  }
}
