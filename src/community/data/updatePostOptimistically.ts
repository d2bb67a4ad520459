import type { QueryClient } from '@tanstack/react-query';
import { showErrorToast } from '@/core/api';
import {
  getSessionSignal,
  sendAfterEarlierRequestsForRecord,
  updateOptimistically,
} from '@/core/events';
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
  // The cache can contain several copies of the post, for example in two lists. Each copy is changed
  // and reverted separately, but all copies share one request.
  const copies = getCachedPosts(cache, prefix, postId);
  const postBefore = copies.map((copy) => copy.readPost()).find(Boolean);

  const requestQueue = `post ${prefix.join(' ')} ${postId}`;
  const sharedResponse = sendAfterEarlierRequestsForRecord(requestQueue, sendChange);
  // Without this empty handler, a quick failure would cause an "unhandled rejection" error,
  // although `updateCopy` handles the failure later.
  sharedResponse.catch(() => undefined);

  const updateCopy = ({ queryKey, readPost, show }: CachedPost): Promise<boolean> =>
    updateOptimistically<CommunityPost>(`${requestQueue} in ${queryKey.join(' ')}`, changes, {
      // If the server rejects the change, the app shows these old values again. Use the values of
      // another copy (`postBefore`) if this copy is not loaded yet, because it may be loaded before
      // the server responds.
      read: () => readPost() ?? postBefore,
      show,
      async send() {
        const savedFields = await sharedResponse;
        await waitForRunningFetch(cache, queryKey);
        return savedFields;
      },
    });

  try {
    const results = await Promise.all(copies.map(updateCopy));
    return results.every(Boolean);
  } catch (error) {
    if (!signal.aborted) showErrorToast(error, errorText);
    return false;
  }
}
