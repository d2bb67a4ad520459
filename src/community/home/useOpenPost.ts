import { router } from 'expo-router';
import { useCallback } from 'react';
import { usePressOncePerVisit } from '../chrome';

/**
 * Returns a function that opens the screen of a post. `sourceAuthorId` is the author whose page the
 * user comes from, if any.
 */
export function useOpenPost(): (postId: string, sourceAuthorId?: string) => void {
  const leaveOnce = usePressOncePerVisit();
  return useCallback(
    (postId, sourceAuthorId) =>
      leaveOnce(() =>
        router.push({
          pathname: '/community/post/[postId]',
          params: { postId, sourceAuthorId: sourceAuthorId || undefined },
        }),
      ),
    [leaveOnce],
  );
}
