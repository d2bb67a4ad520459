import type { QueryClient } from '@tanstack/react-query';
import { showErrorToast } from '@/core/api';
import { sendInOrderPerRecord } from '@/core/events';
import { atomStore, createAtomResetOnSignOut } from '@/core/state';
import {
  setCommunityFavorite,
  setCommunityLike,
  type CommunityPost,
  type CommunityQueryKeyPrefix,
} from '../api';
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

/** Whether the user has changed the same like or favourite again since this reaction. */
function hasNewerReaction(reaction: PostReaction): boolean {
  const reactions = atomStore.get(pendingReactionsAtom);
  return reactions
    .slice(reactions.indexOf(reaction) + 1)
    .some(({ postId, kind }) => postId === reaction.postId && kind === reaction.kind);
}

/** Sends the reaction, and resolves to the changed fields of the post as saved by the server. */
async function sendReaction(
  botId: string,
  { postId, kind, isAdded }: PostReaction,
): Promise<Partial<CommunityPost>> {
  if (kind === 'favorite') {
    const { favoritedByMe } = await setCommunityFavorite(botId, postId, !isAdded);
    return { favorited: favoritedByMe };
  }
  const { likedByMe, likeCount } = await setCommunityLike(botId, postId, !isAdded);
  return { liked: likedByMe, likeCount };
}

interface ReactionRequest {
  cache: QueryClient;
  prefix: CommunityQueryKeyPrefix;
  botId: string;
  reaction: PostReaction;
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
  botId,
  reaction,
  errorText,
}: ReactionRequest): Promise<'saved' | 'rejected' | 'superseded'> {
  const { postId } = reaction;
  atomStore.set(pendingReactionsAtom, (reactions) => [...reactions, reaction]);
  try {
    await sendInOrderPerRecord(`community post ${postId}`, async () => {
      const savedFields = await sendReaction(botId, reaction);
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
