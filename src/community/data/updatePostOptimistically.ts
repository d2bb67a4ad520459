import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { sendInOrder, updateOptimistically } from '@/core/events';
import type { CommunityKeyPrefix, CommunityPost } from '../api';
import { getCachedCopies, type CachedPostCopy } from './updatePost';

/**
 * Waits for the request that is loading a cache entry, if there is one. If that request began
 * before a change, its response would overwrite the change.
 */
async function waitForRunningFetch(cache: QueryClient, queryKey: QueryKey): Promise<void> {
  const query = cache.getQueryCache().find({ queryKey });
  await query?.promise?.catch(() => undefined);
}

interface PostUpdate {
  cache: QueryClient;
  prefix: CommunityKeyPrefix;
  postId: string;
  /** The new values, which are shown immediately. */
  changes: Partial<CommunityPost>;
  /** Sends the change to the server. Resolves to the values that the server has saved. */
  sendChange: () => Promise<Partial<CommunityPost>>;
}

/**
 * Makes an optimistic update of a post, such as a like. The cache may contain several copies of the
 * post, for example in the feed and in a role's profile:
 *
 * 1. Find all copies.
 * 2. Send a single request.
 * 3. Show the change in each copy.
 * 4. After the response, store the saved values in each copy. If the server rejects the change,
 *    restore the earlier values of each copy. They may differ, because the copies may have been
 *    loaded at different times.
 *
 * Rejects if the server rejects the change. Resolves to false if a newer change has replaced this
 * one or the session has ended.
 */
export async function updatePostOptimistically({
  cache,
  prefix,
  postId,
  changes,
  sendChange,
}: PostUpdate): Promise<boolean> {
  const postRecord = `post ${prefix.join(' ')} ${postId}`;
  const copies = getCachedCopies(cache, prefix, postId);
  // The post as it was before the change. Needed if the post's screen opens during the request,
  // because it then loads the changed post. If the server rejects the change, that screen must show
  // the old values again.
  const shownPost = copies.map((copy) => copy.readPost()).find(Boolean);

  const sharedResponse = sendInOrder(postRecord, sendChange);
  // Prevent an "unhandled rejection" error if the request fails while none of the updates below is
  // waiting for its response.
  sharedResponse.catch(() => undefined);

  /**
   * Updates one cached copy of the post. Sends no request, but waits for the response to the single
   * request for all copies.
   */
  const updateCopy = ({ queryKey, readPost, show }: CachedPostCopy): Promise<boolean> =>
    updateOptimistically<CommunityPost>(`${postRecord} in ${queryKey.join(' ')}`, changes, {
      read: () => readPost() ?? shownPost,
      show,
      async send() {
        const savedFields = await sharedResponse;
        await waitForRunningFetch(cache, queryKey);
        return savedFields;
      },
    });
  const results = await Promise.all(copies.map(updateCopy));
  return results.every(Boolean);
}
