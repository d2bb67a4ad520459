import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect } from 'react';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { atomStore, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { getCurrentInfo } from './communityQueries';
import { areAutomaticPostsAllowed, areFirstPostsFree, hasNoPostsYet } from './generationSettings';
import { getRunningContentGenerations } from './runningGenerations';
import { startCommunityPostGeneration } from './startPostOrCommentGeneration';

/** The status "sent" means that the request has not failed so far. */
type FirstPostsRequest =
  { status: 'sent' } | { status: 'failed'; failedAt: number; error: unknown };

/**
 * The last automatic request for the first posts of each community, by role id. All open community
 * screens share this record, so that no screen repeats the request of another one.
 */
const firstPostsRequestsAtom = createAtomResetOnSignOut<Record<string, FirstPostsRequest>>({});
// When the last community screen closes, Jotai calls the returned function, which clears the
// record. The next visit may then send a new request, unless the old request is still running.
firstPostsRequestsAtom.onMount = (setRequests) => () => setRequests({});

/**
 * Whether to request the first posts of a community automatically. If the posts cost money, the
 * user must have allowed automatic posts.
 */
function shouldRequestFirstPosts(
  owner: CommunityOwnerIds,
  info: CommunityInfo,
  infoLoadedAt: number,
): boolean {
  if (!hasNoPostsYet(info) || getRunningContentGenerations(owner).length > 0) return false;
  if (!areFirstPostsFree(info) && !areAutomaticPostsAllowed(info.settings)) return false;
  const lastRequest = atomStore.get(firstPostsRequestsAtom)[owner.roleId];
  if (!lastRequest) return true;
  // Repeat a failed request only after the community's info was loaded again, for example because
  // the user has pressed "try again". Otherwise, the app would retry endlessly.
  return lastRequest.status === 'failed' && infoLoadedAt > lastRequest.failedAt;
}

/** Never rejects. If the request fails, stores the error in `firstPostsRequestsAtom`. */
async function requestFirstPosts(owner: CommunityOwnerIds, info: CommunityInfo): Promise<void> {
  const { roleId } = owner;
  const signal = getSessionSignal();
  const request: FirstPostsRequest = { status: 'sent' };
  atomStore.set(firstPostsRequestsAtom, (requests) => ({ ...requests, [roleId]: request }));
  try {
    await startCommunityPostGeneration(owner, info.settings);
  } catch (error) {
    if (signal.aborted) return;
    const failedRequest: FirstPostsRequest = { status: 'failed', failedAt: Date.now(), error };
    atomStore.set(firstPostsRequestsAtom, (requests) =>
      requests[roleId] === request ? { ...requests, [roleId]: failedRequest } : requests,
    );
    if (!areFirstPostsFree(info) && isInsufficientBalanceError(error)) showInsufficientBalance();
  }
}

/**
 * Requests the first posts of a community when the user opens it, which can cost the user money. If
 * the request fails, returns its error until the next attempt.
 */
export function useGenerateFirstCommunityPosts(
  owner: CommunityOwnerIds,
  infoQuery: UseQueryResult<CommunityInfo>,
): unknown {
  const lastRequest = useAtomValue(firstPostsRequestsAtom)[owner.roleId];

  const info = getCurrentInfo(infoQuery);
  const infoLoadedAt = infoQuery.dataUpdatedAt;
  useEffect(() => {
    if (info && shouldRequestFirstPosts(owner, info, infoLoadedAt)) {
      void requestFirstPosts(owner, info);
    }
  }, [owner, info, infoLoadedAt]);

  return lastRequest?.status === 'failed' ? lastRequest.error : undefined;
}
