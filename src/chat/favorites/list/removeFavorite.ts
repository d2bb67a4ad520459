import type { InfiniteData } from '@tanstack/react-query';
import { API_TOAST, readFailure, tellOnce } from '@/core/api';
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
import { noteChanges } from '@/store/messages/recentChanges';

const queryKey = [queryKeys.favorites];

/** Reading all pages anew takes a while, in which the card would still offer itself. */
function takeOutOfPages(messageId: string): void {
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
  void queryClient.invalidateQueries({ queryKey });
}

/** Gives a favorite up, on the server first, and says how it went. */
export async function removeFavorite({ cid, messageId }: FavoriteItem): Promise<void> {
  if (!cid) {
    toast.error(i18n.t('取消收藏失败'));
    return;
  }
  const signal = getSessionSignal();
  try {
    await unfavoriteMessage(cid, messageId);
  } catch (error) {
    if (signal.aborted) return;
    // The message was deleted elsewhere, and is nobody's favorite any more.
    if (readFailure(error).status !== 404) {
      logger.error('Failed to unfavorite:', error);
      tellOnce(error, i18n.t('取消收藏失败'));
      return;
    }
  }
  if (signal.aborted) return;
  // A page of the chat that is under way still has the mark.
  noteChanges([messageId]);
  removeFavoriteByMessageId(messageId);
  takeOutOfPages(messageId);
  toast.success(i18n.t('已取消收藏'), API_TOAST);
}
