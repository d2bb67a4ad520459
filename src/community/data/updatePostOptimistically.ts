import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { sendInOrder, updateOptimistically } from '@/core/events';
import type { CommunityKeyPrefix, CommunityPost } from '../api';
import { getCachedCopies, type CachedPostCopy } from './updatePost';

/**
 * Waits for the request that is loading a cache entry, if there is one. If that request began
 * before a change, its response would overwrite the change.
 */
async function waitForFetch(cache: QueryClient, queryKey: QueryKey): Promise<void> {
  const query = cache.getQueryCache().find({ queryKey });
  await query?.promise?.catch(() => undefined);
}

/**
 * Makes an optimistic update of a post, such as a like, in all cached copies of the post, with a
 * single request. If the server rejects the change, each copy gets its own earlier values back,
 * because the copies may have been loaded at different times.
 *
 * Rejects if the server rejects the change. Resolves to false if a newer change has replaced this
 * one or the session has ended.
 */
export async function updatePostOptimistically(
  cache: QueryClient,
  prefix: CommunityKeyPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
  sendChange: () => Promise<Partial<CommunityPost>>,
): Promise<boolean> {
  const postRecord = `post ${prefix.join(' ')} ${postId}`;
  const copies = getCachedCopies(cache, prefix, postId);
  // If the post's screen opens during the request, it copies the already changed post from a list.
  // To revert that copy, keep the values from before the change.
  const shownPost = copies.map((copy) => copy.readPost()).find(Boolean);

  const response = sendInOrder(postRecord, sendChange);
  // Prevents an "unhandled rejection" error. The updates of the copies handle a rejection, but may
  // start to wait for the response only after it has failed, or never after a sign-out.
  response.catch(() => undefined);

  /**
   * Updates one copy. Does not send a request itself, but waits for the response to the request
   * that all copies share.
   */
  const updateCopy = ({ queryKey, readPost, show }: CachedPostCopy): Promise<boolean> =>
    updateOptimistically<CommunityPost>(`${postRecord} in ${queryKey.join(' ')}`, changes, {
      read: () => readPost() ?? shownPost,
      show,
      async send() {
        const savedFields = await response;
        await waitForFetch(cache, queryKey);
        return savedFields;
      },
    });
  const results = await Promise.all(copies.map(updateCopy));
  return results.every(Boolean);
}
