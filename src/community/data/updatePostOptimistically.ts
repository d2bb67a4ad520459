import type { QueryClient } from '@tanstack/react-query';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, sendInOrder, updateOptimistically } from '@/core/events';
import type { CommunityPost, CommunityQueryKeyPrefix } from '../api';
import { getCachedPostCopies, type CachedPostCopy } from './updatePost';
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
 * Makes an optimistic update of a post, such as a like. The cache may contain several copies of the
 * post, for example in the feed and in a role's profile. The copies share one request, but each has
 * an optimistic update of its own. So if the server rejects the change, each copy shows its own
 * earlier values again, which may differ because the copies were loaded at different times.
 *
 * Never rejects. Resolves to whether the server has saved the change and no newer change has
 * replaced it.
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
  const copies = getCachedPostCopies(cache, prefix, postId);
  const postBefore = copies.map((copy) => copy.readPost()).find(Boolean);

  const requestQueue = `post ${prefix.join(' ')} ${postId}`;
  const sharedResponse = sendInOrder(requestQueue, sendChange);
  // Prevent an "unhandled rejection" error if the request fails while none of the updates below is
  // waiting for its response.
  sharedResponse.catch(() => undefined);

  const updateCopy = ({ queryKey, readPost, show }: CachedPostCopy): Promise<boolean> =>
    updateOptimistically<CommunityPost>(`${requestQueue} in ${queryKey.join(' ')}`, changes, {
      // A cache entry may still lack the post. If the post's screen opens during the request, it
      // loads the changed post. So after a rejection, show the values from before the change there.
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
