import type { QueryClient } from '@tanstack/react-query';
import { showErrorToast } from '@/core/api';
import { sendInOrderPerRecord } from '@/core/events';
import { atomStore, createAtomResetOnSignOut } from '@/core/state';
import type { CommunityPost, CommunityQueryKeyPrefix } from '../api';
import { updatePostAfterRunningFetches } from './updatePost';

/** A like or favourite that the user has added to a post, or removed from it. */
interface PostReaction {
  postId: string;
  kind: 'like' | 'favorite';
  isAdded: boolean;
}

/**
 * The reactions that the server has not saved yet, from oldest to newest. The query cache contains
 * only what the server has saved. Screens pass the posts from the cache through `applyReactions`.
 */
export const pendingReactionsAtom = createAtomResetOnSignOut<PostReaction[]>([]);

function applyReaction(post: CommunityPost, { postId, kind, isAdded }: PostReaction) {
  if (post.id !== postId) return post;
  if (kind === 'favorite') return { ...post, favorited: isAdded };
  if (post.liked === isAdded) return post;
  return { ...post, liked: isAdded, likeCount: Math.max(0, post.likeCount + (isAdded ? 1 : -1)) };
}

/** Applies the user's pending reactions. If the post has none, returns the same object. */
export const applyReactions = (post: CommunityPost, reactions: PostReaction[]): CommunityPost =>
  reactions.reduce(applyReaction, post);

/** Reactions are sent in order, so any other reaction that is still pending is newer. */
const hasNewerReaction = (reaction: PostReaction): boolean =>
  atomStore
    .get(pendingReactionsAtom)
    .some(
      (other) =>
        other !== reaction && other.postId === reaction.postId && other.kind === reaction.kind,
    );

interface ReactionRequest {
  cache: QueryClient;
  prefix: CommunityQueryKeyPrefix;
  reaction: PostReaction;
  /** Sends the reaction to the server. Resolves to the values that the server has saved. */
  send: () => Promise<Partial<CommunityPost>>;
  /** Shown in a toast if the server rejects the reaction. */
  errorText: string;
}

/**
 * Shows a reaction immediately, and removes it again if the server rejects it. Never rejects. The
 * result is "superseded" if the user has changed the same like or favourite again in the meantime.
 */
export async function saveReaction({
  cache,
  prefix,
  reaction,
  send,
  errorText,
}: ReactionRequest): Promise<'saved' | 'rejected' | 'superseded'> {
  const { postId } = reaction;
  atomStore.set(pendingReactionsAtom, (reactions) => [...reactions, reaction]);
  try {
    await sendInOrderPerRecord(`community post ${postId}`, async () => {
      const savedFields = await send();
      await updatePostAfterRunningFetches(cache, prefix, postId, savedFields);
    });
    return hasNewerReaction(reaction) ? 'superseded' : 'saved';
  } catch (error) {
    if (hasNewerReaction(reaction)) return 'superseded';
    showErrorToast(error, errorText);
    return 'rejected';
  } finally {
    atomStore.set(pendingReactionsAtom, (reactions) =>
      reactions.filter((other) => other !== reaction),
    );
  }
}
