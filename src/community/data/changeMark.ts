import type { QueryClient } from '@tanstack/react-query';
import { changeAtOnce, inTurn } from '@/core/events';
import type { CommunityPost, CommunityPrefix } from '../api';
import { getCopies } from './updatePost';

/**
 * Marks a post at once wherever it shows. When the server refuses, each copy gets back what it had
 * itself; see `changeAtOnce`.
 */
export async function changeMark(
  cache: QueryClient,
  prefix: CommunityPrefix,
  postId: string,
  mark: Partial<CommunityPost>,
  send: () => Promise<Partial<CommunityPost>>,
): Promise<boolean> {
  const record = `post ${prefix.join(' ')} ${postId}`;
  const copies = getCopies(cache, prefix, postId);
  const known = copies.map(({ read }) => read()).find(Boolean);
  const sent = inTurn(record, send);
  const settled = await Promise.all(
    copies.map(({ read, show }, place) =>
      changeAtOnce<CommunityPost>(`${record} ${place}`, mark, {
        // A copy that is made meanwhile has the mark from another one.
        read: () => read() ?? known,
        show,
        send: () => sent,
      }),
    ),
  );
  return settled.every(Boolean);
}
