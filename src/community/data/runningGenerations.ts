import { atom } from 'jotai';
import { atomStore, communityJobsAtom, createAtomResetOnSignOut } from '@/core/state';
import type { CommunityJob } from '@/model';
import type { CommunityOwnerIds } from '../api';

/**
 * A generation of posts or comments, for which the user pays. It begins as an order, which is a
 * request to the server. When the server has accepted the order, the generation becomes a job in
 * `communityJobsAtom`, until the server has finished.
 */
export type PostOrCommentGeneration = Omit<CommunityJob, 'startedAt'>;

/**
 * The generations that the user has ordered, but the server has not accepted yet. Only
 * `startPostOrCommentGeneration` changes this list.
 */
export const postOrCommentRequestsInProgressAtom = createAtomResetOnSignOut<
  PostOrCommentGeneration[]
>([]);

/**
 * All generations that this device knows of. Check this list before each paid request, so that
 * nothing is generated twice.
 */
export const runningPostOrCommentGenerationsAtom = atom((get): PostOrCommentGeneration[] => [
  ...get(postOrCommentRequestsInProgressAtom),
  ...get(communityJobsAtom),
]);

/**
 * The generations during which the feed shows that posts are being generated. Includes jobs for
 * comments, because after a restart, the app does not know whether a job generates posts or
 * comments.
 */
export const runningFeedGenerationsAtom = atom((get): PostOrCommentGeneration[] => [
  ...get(postOrCommentRequestsInProgressAtom).filter(({ target }) => target === 'feed'),
  ...get(communityJobsAtom),
]);

/** Returns a function that checks whether a generation belongs to the given community. */
export const createGenerationFilterByCommunity =
  (owner: CommunityOwnerIds) => (generation: PostOrCommentGeneration) =>
    generation.profileId === owner.profileId &&
    generation.roleId === owner.roleId &&
    generation.botId === owner.botId;

/** Whether anything is being generated in the community, posts or comments. */
export const isPostOrCommentGenerationRunning = (owner: CommunityOwnerIds): boolean =>
  atomStore.get(runningPostOrCommentGenerationsAtom).some(createGenerationFilterByCommunity(owner));
