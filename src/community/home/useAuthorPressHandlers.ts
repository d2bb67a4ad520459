import { router } from 'expo-router';
import { useCallback } from 'react';
import type { CommunityAuthor } from '../api';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that creates the `onPress` handler for an author. The result is `undefined`
 * for authors without a page: only the community's role, its main role, has one.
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
