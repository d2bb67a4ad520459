import { router } from 'expo-router';
import { useCallback } from 'react';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that opens the screen of a post. If the user comes from an author's page, pass
 * the author's id as `sourceAuthorId`. The post's screen then does not open the pages of authors,
 * so that the user cannot open the same page twice.
 */
export function useOpenPost(): (postId: string, sourceAuthorId?: string) => void {
  const navigateOnce = useNavigateOnce();
  return useCallback(
    (postId, sourceAuthorId) =>
      navigateOnce(() =>
        router.push({
          pathname: '/community/post/[postId]',
          params: { postId, sourceAuthorId: sourceAuthorId || undefined },
        }),
      ),
    [navigateOnce],
  );
}
