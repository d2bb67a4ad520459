import type { QueryClient } from '@tanstack/react-query';
import { useCallback, useRef } from 'react';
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
      const shown = Math.max(0, likeCount + (liked ? -1 : 1));
      updatePost(cache, prefix, id, { liked: !liked, likeCount: shown });
      try {
        const answer = await setCommunityLike(botId, id, liked);
        updatePost(cache, prefix, id, { liked: answer.likedByMe, likeCount: answer.likeCount });
      } catch {
        // The API client has told the user.
        updatePost(cache, prefix, id, { liked, likeCount });
      } finally {
        underWay.current.delete(id);
      }
    },
    [cache, prefix, botId],
  );
}
