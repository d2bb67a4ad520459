import type { QueryClient } from '@tanstack/react-query';
import { sendInOrder, updateOptimistically } from '@/core/events';
import type { CommunityKeyPrefix, CommunityPost } from '../api';
import { getCachedCopies } from './updatePost';

/**
 * Makes an optimistic update of a post, such as a like, in all cached copies of the post, with a
 * single request. If the server rejects the change, each copy gets its own earlier values back,
 * because the copies may have been loaded at different times. Resolves to true if the server
 * accepted the change, and rejects if not. Resolves to false if a newer change has replaced this
 * one or the session has ended.
 */
export async function updatePostOptimistically(
  cache: QueryClient,
  prefix: CommunityKeyPrefix,
  postId: string,
  changes: Partial<CommunityPost>,
  send: () => Promise<Partial<CommunityPost>>,
): Promise<boolean> {
  const record = `post ${prefix.join(' ')} ${postId}`;
  const copies = getCachedCopies(cache, prefix, postId);
  const shownPost = copies.map((copy) => copy.readPost()).find(Boolean);
  const response = sendInOrder(record, send);
  // Prevents an "unhandled rejection" error. The updates below handle a rejection, but may start to
  // wait for the response only after it has failed, or never after a sign-out.
  response.catch(() => undefined);

  const results = await Promise.all(
    copies.map((copy, index) =>
      updateOptimistically<CommunityPost>(`${record} ${index}`, changes, {
        // If the post's screen opens during the request, it copies the already changed post from a
        // list. To revert that copy, `shownPost` keeps the values from before the change.
        read: () => copy.readPost() ?? shownPost,
        show: copy.show,
        async send() {
          const savedFields = await response;
          // Wait for a request that began before the change, because its response would overwrite
          // the new values.
          await copy.waitForFetch();
          return savedFields;
        },
      }),
    ),
  );
  return results.every(Boolean);
}
