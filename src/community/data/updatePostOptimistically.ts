import { hashKey, type QueryClient } from '@tanstack/react-query';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, updateOptimistically, type OptimisticUpdateResult } from '@/core/events';
import type { CommunityPost, CommunityQueryKeyPrefix } from '../api';
import { getCachedPosts, type CachedPost } from './updatePost';
import { waitForRunningFetch } from './waitForRunningFetch';

interface PostUpdate {
  cache: QueryClient;
  prefix: CommunityQueryKeyPrefix;
  postId: string;
  /** The new values, which are shown immediately. */
  changes: Partial<CommunityPost>;
  /** Sends the change to the server. Resolves to the values that the server has saved. */
  sendChange: () => Promise<Partial<CommunityPost>>;
  /** Shown in a toast if the server rejects the change. */
  errorText: string;
}

/**
 * Shows a change of a post, such as a like, before the server has saved the change. If the server
 * rejects the change, shows the old values again. Never rejects. Resolves to whether the change was
 * saved and is still the newest change.
 */
export async function updatePostOptimistically({
  cache,
  prefix,
  postId,
  changes,
  sendChange,
  errorText,
}: PostUpdate): Promise<boolean> {
  const signal = getSessionSignal();
  // Up to three cache entries contain the post: the entry of the post's own screen, and two lists.
  // Each copy is changed and reverted separately, but all copies share one request.
  const copies = getCachedPosts(cache, prefix, postId);
  const postBeforeChange = copies.map((copy) => copy.readPost()).find(Boolean);
  let response: Promise<Partial<CommunityPost>> | undefined;

  const updateCopy = ({ queryKey, readPost, show }: CachedPost): Promise<OptimisticUpdateResult> =>
    updateOptimistically<CommunityPost>(`post ${postId} in ${hashKey(queryKey)}`, changes, {
      // If the user opens the post's screen during the request, the screen's cache entry starts
      // with a copy from a list, which already contains the change. `postBeforeChange` has the old
      // values, which are needed if the server rejects the change.
      read: () => readPost() ?? postBeforeChange,
      show,
      async send() {
        // This function runs once for each cache entry. Only the first call sends the request, and
        // the other calls wait for the same response.
        response ??= sendChange();
        const savedFields = await response;
        await waitForRunningFetch(cache, queryKey);
        return savedFields;
      },
    });

  try {
    const results = await Promise.all(copies.map(updateCopy));
    return results.every((result) => result === 'saved');
  } catch (error) {
    if (!signal.aborted) showErrorToast(error, errorText);
    return false;
  }
}
