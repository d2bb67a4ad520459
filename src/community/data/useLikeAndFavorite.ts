/*
 * Supplies the like and favourite toggles for one community's posts. Both work on the shared query
 * cache under a key prefix derived from `owner`. The like toggle comes ready-made from its own
 * hook, while the favourite toggle is built here on `saveReaction`.
 */
import { useCallback, useMemo } from 'react';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { getCommunityQueryKeyPrefix, type CommunityOwnerIds, type CommunityPost } from '../api';
import { saveReaction } from './postReactions';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';

/** The returned functions make optimistic updates. They show errors in toasts and never reject. */
export function useLikeAndFavorite(owner: CommunityOwnerIds) {
  const { botId } = owner;
  // A new `owner` object gives a new prefix and so a new `toggleFavorite`, even if its ids are
  // equal.
  const prefix = useMemo(() => getCommunityQueryKeyPrefix(owner), [owner]);
  const toggleLike = useCommunityLikeMutation(queryClient, prefix, botId);
  const toggleFavorite = useCallback(
    async ({ id, favorited: wasFavorited }: CommunityPost): Promise<void> => {
      if (!botId) return;
      // The target state is the opposite of the post passed in: `favorited: true` sends `isAdded:
      // false` and picks the error text for a failed removal.
      const result = await saveReaction({
        cache: queryClient,
        prefix,
        botId,
        reaction: { postId: id, kind: 'favorite', isAdded: !wasFavorited },
        errorText: i18n.t(wasFavorited ? '取消收藏失败' : '收藏失败'),
      });
      if (result === 'saved') toast.success(i18n.t(wasFavorited ? '取消收藏' : '已收藏'));
    },
    [prefix, botId],
  );
  return { toggleLike, toggleFavorite };
}
