import { router } from 'expo-router';
import { useCallback } from 'react';
import { useNavigateOnce } from '../components';

/**
 * Returns a function that opens the screen of a post. If the user comes from the page of the post's
 * author, pass the author's id as `sourceAuthorId`. The post's screen then has no links to the
 * pages of authors, so that the user cannot open the same page a second time.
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
