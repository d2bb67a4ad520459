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
  // A copy may hear of it late, or not at all after a sign-out.
  sent.catch(() => undefined);
  const settled = await Promise.all(
    copies.map(({ read, show, whenRead }, place) =>
      changeAtOnce<CommunityPost>(`${record} ${place}`, mark, {
        // A copy that is made meanwhile has the mark from another one.
        read: () => read() ?? known,
        show,
        async send() {
          const saved = await sent;
          // A page that was asked for before the mark brings the whole list without it.
          await whenRead();
          return saved;
        },
      }),
    ),
  );
  return settled.every(Boolean);
}
