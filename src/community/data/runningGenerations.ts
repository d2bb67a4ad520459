import { atom } from 'jotai';
import { atomStore, communityJobsAtom, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import type { PostOrCommentGeneration } from '@/model';
import type { CommunityInfo, CommunityOwnerIds } from '../api';

/**
 * The generations that the app has requested, but the server has not accepted yet. As soon as the
 * server has accepted a generation, `communityJobsAtom` contains it until it ends.
 */
export const requestedGenerationsAtom = createAtomResetOnSignOut<PostOrCommentGeneration[]>([]);

const runningContentGenerationsAtom = atom((get): PostOrCommentGeneration[] => [
  ...get(requestedGenerationsAtom),
  ...get(communityJobsAtom),
]);

const filterByCommunity = (generations: PostOrCommentGeneration[], owner: CommunityOwnerIds) =>
  generations.filter(
    ({ profileId, roleId, botId }) =>
      profileId === owner.profileId && roleId === owner.roleId && botId === owner.botId,
  );

export const useRunningContentGenerations = (owner: CommunityOwnerIds): PostOrCommentGeneration[] =>
  filterByCommunity(useAtomValue(runningContentGenerationsAtom), owner);

/**
 * Returns the generations of a community that are running at this moment. The result of
 * `useRunningContentGenerations` only changes with the next render, which is too late to detect a
 * quick second press.
 */
export const getRunningContentGenerations = (owner: CommunityOwnerIds): PostOrCommentGeneration[] =>
  filterByCommunity(atomStore.get(runningContentGenerationsAtom), owner);

/**
 * Whether posts or comments are being generated for a community. If the user has requested them on
 * another device, only the status in `info` shows this.
 */
export const isGeneratingContent = (
  info: CommunityInfo | undefined,
  runningGenerations: PostOrCommentGeneration[],
): boolean => info?.status === 'GENERATING' || runningGenerations.length > 0;
