import { router } from 'expo-router';
import { useCallback } from 'react';
import type { CommunityAuthor } from '../api';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that creates the `onPress` handler for an author, which opens the author's
 * page. Returns undefined for all authors except the role to whom the community belongs, because
 * only this role has a page.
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
