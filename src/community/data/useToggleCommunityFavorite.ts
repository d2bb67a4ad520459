import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { setCommunityFavorite, type CommunityKeyPrefix, type CommunityPost } from '../api';
import { updatePostOptimistically } from './updatePostOptimistically';

/**
 * Returns a function that adds a post to the favourites or removes it from them. The function shows
 * the change immediately, and a toast after the server has accepted or rejected it. Never rejects.
 */
export const useToggleCommunityFavorite = (
  cache: QueryClient,
  prefix: CommunityKeyPrefix,
  botId: string,
) =>
  useCallback(
    async ({ id, favorited: wasFavorited }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const signal = getSessionSignal();
      const favorited = !wasFavorited;
      try {
        const isAccepted = await updatePostOptimistically({
          cache,
          prefix,
          postId: id,
          changes: { favorited },
          async sendChange() {
            const saved = await setCommunityFavorite(botId, id, wasFavorited);
            return { favorited: saved.favoritedByMe };
          },
        });
        if (isAccepted) toast.success(i18n.t(favorited ? '已收藏' : '取消收藏'));
      } catch (error) {
        if (signal.aborted) return;
        showErrorToast(error, i18n.t(favorited ? '收藏失败' : '取消收藏失败'));
      }
    },
    [cache, prefix, botId],
  );
