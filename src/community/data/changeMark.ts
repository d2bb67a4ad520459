import type { QueryClient } from '@tanstack/react-query';
import { changeAtOnce } from '@/core/events';
import type { CommunityPost, CommunityPrefix } from '../api';
import { readPost, updatePost } from './updatePost';

/** Marks a post at once, and takes the mark back when the server refuses; see `changeAtOnce`. */
export const changeMark = (
  cache: QueryClient,
  prefix: CommunityPrefix,
  postId: string,
  mark: Partial<CommunityPost>,
  send: () => Promise<Partial<CommunityPost>>,
): Promise<boolean> =>
  changeAtOnce<CommunityPost>(`post ${prefix.join(' ')} ${postId}`, mark, {
    read: () => readPost(cache, prefix, postId),
    show: (changes) => updatePost(cache, prefix, postId, changes),
    send,
  });
