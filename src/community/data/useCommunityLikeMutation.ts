import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { setCommunityLike, type CommunityPost, type CommunityPrefix } from '../api';
import { changeMark } from './changeMark';

/** A like shows at once, and is taken back when the server refuses it. */
export const useCommunityLikeMutation = (
  cache: QueryClient,
  prefix: CommunityPrefix,
  botId: string,
) =>
  useCallback(
    async ({ id, liked, likeCount }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const signal = getSessionSignal();
      try {
        const mark = { liked: !liked, likeCount: Math.max(0, likeCount + (liked ? -1 : 1)) };
        await changeMark(cache, prefix, id, mark, async () => {
          const answer = await setCommunityLike(botId, id, liked);
          return { liked: answer.likedByMe, likeCount: answer.likeCount };
        });
      } catch (failure) {
        if (!signal.aborted) tellOnce(failure, i18n.t('系统未知错误'));
      }
    },
    [cache, prefix, botId],
  );
