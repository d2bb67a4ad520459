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
 * 4. After the response, store the saved values in each copy. If the server rejects the change, each
 *    copy gets its own earlier values back, because the copies may have been loaded at different
 *    times.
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
  // Keep the post as it was before the change. If the post's screen opens during the request, it
  // starts with the changed post. If the server then rejects the change, these values replace the
  // changed post.
  const shownPost = copies.map((copy) => copy.readPost()).find(Boolean);

  const sharedResponse = sendInOrder(postRecord, sendChange);
  // Handle a rejection here as well, to prevent an "unhandled rejection" error: when the response
  // fails, the updates below may not wait for it yet, or no longer after a sign-out.
  sharedResponse.catch(() => undefined);

  /** Updates one copy. Sends no request, but waits for the response that all copies share. */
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
