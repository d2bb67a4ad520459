import { atom } from 'jotai';
import { atomStore, communityJobsAtom, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import type { PostOrCommentGeneration } from '@/model';
import type { CommunityOwnerIds } from '../api';

/**
 * The generations that the app has requested, but the server has not accepted yet. Only
 * `startPostOrCommentGeneration` changes this list. As soon as the server has accepted a
 * generation, `communityJobsAtom` contains it until it ends.
 */
export const requestedContentGenerationsAtom = createAtomResetOnSignOut<PostOrCommentGeneration[]>(
  [],
);

const runningContentGenerationsAtom = atom((get): PostOrCommentGeneration[] => [
  ...get(requestedContentGenerationsAtom),
  ...get(communityJobsAtom),
]);

const filterByCommunity = (generations: PostOrCommentGeneration[], owner: CommunityOwnerIds) =>
  generations.filter(
    ({ profileId, roleId, botId }) =>
      profileId === owner.profileId && roleId === owner.roleId && botId === owner.botId,
  );

/** Returns the running generations of a community. Re-renders the component when they change. */
export const useRunningContentGenerations = (owner: CommunityOwnerIds): PostOrCommentGeneration[] =>
  filterByCommunity(useAtomValue(runningContentGenerationsAtom), owner);

/**
 * Returns the generations of a community that are running at this moment. Check them before each
 * paid request. The result of `useRunningContentGenerations` only changes with the next render, so the
 * user would pay twice after a quick second press.
 */
export const getRunningContentGenerations = (owner: CommunityOwnerIds): PostOrCommentGeneration[] =>
  filterByCommunity(atomStore.get(runningContentGenerationsAtom), owner);
