import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { tellOnce } from '@/core/api';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { setCommunityFavorite, type CommunityPost, type CommunityPrefix } from '../api';
import { updatePost } from './updatePost';

/** A favourite changes when the server has agreed, and only then is it said to have. */
export const useCommunityFavorite = (cache: QueryClient, prefix: CommunityPrefix, botId: string) =>
  useCallback(
    async ({ id, favorited }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const { isOutlived } = startSessionWork();
      try {
        const answer = await setCommunityFavorite(botId, id, favorited);
        if (isOutlived()) return;
        updatePost(cache, prefix, id, { favorited: answer.favoritedByMe });
        toast.success(i18n.t(favorited ? '取消收藏' : '已收藏'));
      } catch (failure) {
        if (isOutlived()) return;
        tellOnce(failure, i18n.t(favorited ? '取消收藏失败' : '收藏失败'));
      }
    },
    [cache, prefix, botId],
  );
