import { router } from 'expo-router';
import { useCallback } from 'react';
import type { CommunityAuthor } from '../api';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that creates the `onPress` handler of an author, which opens the author's
 * page. For authors that cannot be pressed, the function returns undefined. Only the community's
 * own role has a page.
 *
 * Pass `sourceAuthorId` if the user is on this author's page or comes from there. Then no author
 * can be pressed, so that the user cannot open the same page a second time.
 */
export function useAuthorPressHandlers(
  sourceAuthorId?: string,
): (author: CommunityAuthor) => (() => void) | undefined {
  const navigateOnce = useNavigateOnce();
  return useCallback(
    ({ id, kind }) => {
      if (kind !== 'role' || sourceAuthorId) return undefined;
      const openPage = () =>
        router.push({ pathname: '/community/author/[authorId]', params: { authorId: id } });
      return () => navigateOnce(openPage);
    },
    [navigateOnce, sourceAuthorId],
  );
}
