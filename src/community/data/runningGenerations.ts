import { atom } from 'jotai';
import { accountAtom, communityJobsAtom, store } from '@/core/state';
import type { CommunityJob } from '@/model';
import type { CommunityOwnerIds } from '../api';

/**
 * A generation of posts or comments, for which the user pays. It begins as an order, which is a
 * request to the server. When the server has accepted the order, the generation becomes a job in
 * `communityJobsAtom`, until the server has finished.
 */
export type CommunityGeneration = Omit<CommunityJob, 'startedAt'>;

/** The orders in flight. `placeCommunityOrder` adds and removes them. */
export const generationOrdersAtom = accountAtom<CommunityGeneration[]>([]);

/**
 * All generations that this device knows of. Check this list before each paid request, so that
 * nothing is generated twice.
 */
export const runningGenerationsAtom = atom((get): CommunityGeneration[] => [
  ...get(generationOrdersAtom),
  ...get(communityJobsAtom),
]);

/**
 * The generations during which the feed shows that posts are being generated. Includes all jobs,
 * even for comments, because the app cannot always tell them apart: after a restart, it only learns
 * from the server that something is being generated.
 */
export const runningFeedGenerationsAtom = atom((get): CommunityGeneration[] => [
  ...get(generationOrdersAtom).filter(({ target }) => target === 'feed'),
  ...get(communityJobsAtom),
]);

/** Returns a function that checks whether a generation belongs to the given community. */
export const createGenerationFilter =
  (owner: CommunityOwnerIds) => (generation: CommunityGeneration) =>
    generation.profileId === owner.profileId &&
    generation.roleId === owner.roleId &&
    generation.botId === owner.botId;

/** Whether anything is being generated in the community, posts or comments. */
export const isGenerationRunning = (owner: CommunityOwnerIds): boolean =>
  store.get(runningGenerationsAtom).some(createGenerationFilter(owner));
