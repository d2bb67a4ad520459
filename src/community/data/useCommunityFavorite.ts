import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { setCommunityFavorite, type CommunityPost, type CommunityPrefix } from '../api';
import { changeMark } from './changeMark';

/** A favourite shows at once, and is said to be one when the server has agreed. */
export const useCommunityFavorite = (cache: QueryClient, prefix: CommunityPrefix, botId: string) =>
  useCallback(
    async ({ id, favorited }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const signal = getSessionSignal();
      try {
        const mark = { favorited: !favorited };
        const isSettled = await changeMark(cache, prefix, id, mark, async () => ({
          favorited: (await setCommunityFavorite(botId, id, favorited)).favoritedByMe,
        }));
        if (isSettled) toast.success(i18n.t(favorited ? '取消收藏' : '已收藏'));
      } catch (failure) {
        if (!signal.aborted) tellOnce(failure, i18n.t(favorited ? '取消收藏失败' : '收藏失败'));
      }
    },
    [cache, prefix, botId],
  );
