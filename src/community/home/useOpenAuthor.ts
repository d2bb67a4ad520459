import { router } from 'expo-router';
import { useCallback } from 'react';
import type { CommunityAuthor } from '../api';
import { usePressOncePerVisit } from '../chrome';

/** What a press on an author does. Only roles have a page. */
export function useOpenAuthor(): (author: CommunityAuthor) => (() => void) | undefined {
  const leaveOnce = usePressOncePerVisit();
  return useCallback(
    ({ id, kind }) =>
      kind === 'role'
        ? () =>
            leaveOnce(() =>
              router.push({ pathname: '/community/author/[authorId]', params: { authorId: id } }),
            )
        : undefined,
    [leaveOnce],
  );
}
