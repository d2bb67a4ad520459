import type { QueryClient } from '@tanstack/react-query';
import { sendInOrder, updateOptimistically } from '@/core/events';
import type { CommunityKeyPrefix, CommunityPost } from '../api';
import { getCachedCopies } from './updatePost';

/**
 * Makes an optimistic update of a post, such as a like, in all cached lists that contain the post.
 * Sends a single request. If the server rejects the change, each cached copy gets its own earlier
 * values back, because the copies may have been loaded at different times.
 *
 * Returns and rejects like `updateOptimistically`.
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
  // The updates below handle a rejection, but may begin to wait for the response only later, or
  // never after a sign-out. Until then the rejection would count as unhandled.
  response.catch(() => undefined);

  const results = await Promise.all(
    copies.map((copy, index) =>
      updateOptimistically<CommunityPost>(`${record} ${index}`, changes, {
        // The post's screen may open during the request and copy the changed post from a list. To
        // revert that copy, the earlier values of the list are needed.
        read: () => copy.readPost() ?? shownPost,
        show: copy.show,
        async send() {
          const savedFields = await response;
          // A page that was requested before the change would overwrite the list with old values.
          await copy.waitForFetch();
          return savedFields;
        },
      }),
    ),
  );
  return results.every(Boolean);
}
