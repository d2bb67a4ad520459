import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { queryClient } from '@/core/query';
import { atomStore, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery } from './communityQueries';
import { areAutomaticPostsAllowed, areFirstPostsFree } from './generationSettings';
import { startCommunityPostGeneration } from './orders';
import { isPostOrCommentGenerationRunning } from './runningGenerations';

/**
 * Returns the data of a community that has no posts yet. Returns undefined if there are posts, or
 * if the data may be outdated.
 */
export function getCommunityDataIfNoPosts({
  data,
  isFetching,
  isError,
}: UseQueryResult<CommunityInfo>) {
  const isCurrent = !isFetching && !isError;
  return isCurrent && data?.status === 'UNINITIALIZED' ? data : undefined;
}

/**
 * A request to generate the first posts of a role's community, which the app sends automatically.
 */
interface FirstPostsGenerationRequest {
  readonly roleId: string;
  /**
   * Set after the request has failed: the time at which the community's info was last loaded. The
   * app repeats the request only after loading the info again.
   */
  readonly infoLoadedAtFailure?: number;
}

/**
 * All open community screens share this value, so that only one of them requests the first posts.
 * Otherwise, the user would pay once per screen.
 */
const firstPostsRequestAtom = createAtomResetOnSignOut<FirstPostsGenerationRequest | undefined>(
  undefined,
);
// Jotai calls the returned function when the last community screen closes. Resetting the value
// allows a new request when the user next opens the community.
firstPostsRequestAtom.onMount = (setLastRequest) => () => setLastRequest(undefined);

/**
 * Whether the app may request the first posts of a community. Prevents a second request, so that
 * the user does not pay twice.
 */
function canRequestFirstPostsGeneration(
  roleId: string,
  infoLoadedAt: number,
  lastRequest: FirstPostsGenerationRequest | undefined,
): boolean {
  if (lastRequest?.roleId !== roleId) return true;
  const { infoLoadedAtFailure } = lastRequest;
  const hasFailed = infoLoadedAtFailure !== undefined;
  // After a failure, wait until the community's info has been loaded again, for example because the
  // user has returned or pressed "try again". Otherwise, the app would repeat the failing request
  // endlessly.
  return hasFailed && infoLoadedAt > infoLoadedAtFailure;
}

export interface FirstPostsFailure {
  roleId: string;
  error: unknown;
}

/**
 * Requests the first posts of a community when the user opens it. If the posts cost money, requests
 * them only if the user has allowed automatic posts. `setFailure` receives the failure, or
 * undefined when a new attempt begins.
 */
export function useGenerateFirstCommunityPosts(
  owner: CommunityOwnerIds,
  info: UseQueryResult<CommunityInfo>,
  setFailure: (failure: FirstPostsFailure | undefined) => void,
): void {
  // Subscribe to the atom, so that it keeps its value while this screen is open.
  useAtomValue(firstPostsRequestAtom);

  /**
   * Requests the first posts, unless they are already being written or would cost money without the
   * user's consent. Never rejects: errors go to `setFailure`.
   */
  const requestFirstPostsGeneration = useEffectEvent(
    async (emptyInfo: CommunityInfo): Promise<void> => {
      const { roleId, botId } = owner;
      const isFree = areFirstPostsFree(emptyInfo);
      const isAllowed = isFree || areAutomaticPostsAllowed(emptyInfo.settings);
      if (!roleId || !botId || !isAllowed || isPostOrCommentGenerationRunning(owner)) return;
      // Read the store, because another screen may have sent a request since the last render.
      const lastRequest = atomStore.get(firstPostsRequestAtom);
      if (!canRequestFirstPostsGeneration(roleId, info.dataUpdatedAt, lastRequest)) return;

      const request: FirstPostsGenerationRequest = { roleId };
      atomStore.set(firstPostsRequestAtom, request);
      setFailure(undefined);
      try {
        await startCommunityPostGeneration(owner, emptyInfo.settings, { hidesLowBalance: isFree });
      } catch (error) {
        setFailure({ roleId, error });
        // The app repeats the request as soon as the community's info is newer than
        // `infoLoadedAtFailure`. The failed request may have reloaded the info itself, so read the
        // newest time from the cache: an older time would cause an endless loop.
        const infoState = queryClient.getQueryState(communityInfoQuery(owner).queryKey);
        const failedRequest = { roleId, infoLoadedAtFailure: infoState?.dataUpdatedAt };
        atomStore.set(firstPostsRequestAtom, (current) =>
          current === request ? failedRequest : current,
        );
      }
    },
  );

  // After a failed request, the next load of the info must trigger another request.
  // `info.dataUpdatedAt` changes with every load, even if the info itself stays the same.
  const emptyInfo = getCommunityDataIfNoPosts(info);
  const { profileId, roleId, botId } = owner;
  useEffect(() => {
    if (emptyInfo) void requestFirstPostsGeneration(emptyInfo);
  }, [profileId, roleId, botId, emptyInfo, info.dataUpdatedAt]);
}
