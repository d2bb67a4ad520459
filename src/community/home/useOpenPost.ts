import { router } from 'expo-router';
import { useCallback } from 'react';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that opens the screen of a post. If the user comes from an author's page, pass
 * the author's id as `sourceAuthorId`: the screen then has no links to authors.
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
