import { router } from 'expo-router';
import { useCallback } from 'react';
import { useNavigateOnce } from '../components';

/**
 * Pass `sourceAuthorId` if the user comes from the page of this author. The post's screen then has
 * no links to authors, so that the user cannot open the same page a second time.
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
