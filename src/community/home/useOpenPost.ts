import { router } from 'expo-router';
import { useCallback } from 'react';
import { usePressOncePerVisit } from '../chrome';

/** Opens a post; `sourceAuthorId` names the author whose page it was opened from. */
export function useOpenPost(): (postId: string, sourceAuthorId?: string) => void {
  const leaveOnce = usePressOncePerVisit();
  return useCallback(
    (postId, sourceAuthorId) =>
      leaveOnce(() =>
        router.push({
          pathname: '/community/post/[postId]',
          params: { postId, ...(sourceAuthorId && { sourceAuthorId }) },
        }),
      ),
    [leaveOnce],
  );
}
