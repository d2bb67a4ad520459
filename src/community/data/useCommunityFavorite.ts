import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { setCommunityFavorite, type CommunityPost, type CommunityPrefix } from '../api';
import { updatePost } from './updatePost';

/** A favourite changes when the server has agreed. The API client tells of a failure. */
export const useCommunityFavorite = (cache: QueryClient, prefix: CommunityPrefix, botId: string) =>
  useCallback(
    async ({ id, favorited }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const answer = await setCommunityFavorite(botId, id, favorited).catch(() => undefined);
      if (answer) updatePost(cache, prefix, id, { favorited: answer.favoritedByMe });
    },
    [cache, prefix, botId],
  );
