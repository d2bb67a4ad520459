import { router } from 'expo-router';
import { useCallback } from 'react';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that opens the screen of a post. `sourceAuthorId` is the author whose page the
 * user comes from, if any.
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
