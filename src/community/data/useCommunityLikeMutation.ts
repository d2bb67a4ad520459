import type { QueryClient } from '@tanstack/react-query';
import { useCallback, useRef } from 'react';
import { tellOnce } from '@/core/api';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { setCommunityLike, type CommunityPost, type CommunityPrefix } from '../api';
import { updatePost } from './updatePost';

/** A like shows at once, and is taken back when the server refuses it. */
export function useCommunityLikeMutation(
  cache: QueryClient,
  prefix: CommunityPrefix,
  botId: string,
) {
  const underWay = useRef(new Set<string>());
  return useCallback(
    async ({ id, liked, likeCount }: CommunityPost): Promise<void> => {
      if (!botId || underWay.current.has(id)) return;
      underWay.current.add(id);
      const { isOutlived } = startSessionWork();
      const shown = Math.max(0, likeCount + (liked ? -1 : 1));
      updatePost(cache, prefix, id, { liked: !liked, likeCount: shown });
      try {
        const answer = await setCommunityLike(botId, id, liked);
        updatePost(cache, prefix, id, { liked: answer.likedByMe, likeCount: answer.likeCount });
      } catch (failure) {
        updatePost(cache, prefix, id, { liked, likeCount });
        if (!isOutlived()) tellOnce(failure, i18n.t('系统未知错误'));
      } finally {
        underWay.current.delete(id);
      }
    },
    [cache, prefix, botId],
  );
}
