import { router } from 'expo-router';
import { useCallback } from 'react';
import type { CommunityAuthor } from '../api';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that creates the `onPress` handler for an author. The handler opens the
 * author's page. Only the community's own role has such a page, so the function returns undefined
 * for other authors.
 */
export function useAuthorPressHandlers(): (author: CommunityAuthor) => (() => void) | undefined {
  const navigateOnce = useNavigateOnce();
  return useCallback(
    ({ id, kind }) => {
      if (kind !== 'role') return undefined;
      const openPage = () =>
        router.push({ pathname: '/community/author/[authorId]', params: { authorId: id } });
      return () => navigateOnce(openPage);
    },
    [navigateOnce],
  );
}
