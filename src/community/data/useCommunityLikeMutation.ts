import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { i18n } from '@/core/i18n';
import { setCommunityLike, type CommunityPost, type CommunityQueryKeyPrefix } from '../api';
import { updatePostOptimistically } from './updatePostOptimistically';

/**
 * Returns a function that likes a post or removes the like. The change shows immediately, and is
 * reverted with a toast if the server rejects it. The function never rejects.
 */
export const useCommunityLikeMutation = (
  cache: QueryClient,
  prefix: CommunityQueryKeyPrefix,
  botId: string,
) =>
  useCallback(
    async ({ id, liked: wasLiked, likeCount }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const liked = !wasLiked;
      await updatePostOptimistically({
        cache,
        prefix,
        postId: id,
        changes: { liked, likeCount: Math.max(0, likeCount + (liked ? 1 : -1)) },
        async sendChange() {
          const saved = await setCommunityLike(botId, id, wasLiked);
          return { liked: saved.likedByMe, likeCount: saved.likeCount };
        },
        errorText: i18n.t('系统未知错误'),
      });
    },
    [cache, prefix, botId],
  );
