import { atom } from 'jotai';
import { atomStore, communityJobsAtom, createAtomResetOnSignOut } from '@/core/state';
import type { CommunityJob } from '@/model';
import type { CommunityOwnerIds } from '../api';

/**
 * Posts or comments that the AI generates, and for which the user pays. First, the app sends a
 * request. When the server has accepted the request, `communityJobsAtom` contains the generation
 * until it ends.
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
 * While a community has an entry in this list, its feed shows that posts are being generated. Jobs
 * for comments are included, because after a restart, the app cannot distinguish them from jobs for
 * posts.
 */
export const runningFeedGenerationsAtom = atom((get): PostOrCommentGeneration[] => [
  ...get(postOrCommentRequestsInProgressAtom).filter(({ target }) => target === 'feed'),
  ...get(communityJobsAtom),
]);

export const isJobOfCommunity =
  (owner: CommunityOwnerIds) => (generation: PostOrCommentGeneration) =>
    generation.profileId === owner.profileId &&
    generation.roleId === owner.roleId &&
    generation.botId === owner.botId;

export const isPostOrCommentGenerationRunning = (owner: CommunityOwnerIds): boolean =>
  atomStore.get(runningPostOrCommentGenerationsAtom).some(isJobOfCommunity(owner));
