import type { QueryClient } from '@tanstack/react-query';
import { useCallback } from 'react';
import { i18n } from '@/core/i18n';
import type { CommunityPost, CommunityQueryKeyPrefix } from '../api';
import { saveReaction } from './postReactions';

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
    async ({ id, liked }: CommunityPost): Promise<void> => {
      if (!botId) return;
      const reaction = { postId: id, kind: 'like', isAdded: !liked } as const;
      await saveReaction({ cache, prefix, botId, reaction, errorText: i18n.t('系统未知错误') });
    },
    [cache, prefix, botId],
  );
