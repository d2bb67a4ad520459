import { hashKey } from '@tanstack/react-query';
import { updateOptimistically } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  updateCommunitySettings,
  type CommunityAutoPostSettings,
  type CommunityOwnerIds,
} from '../api';
import { communityInfoQuery } from './communityQueries';

/**
 * Changes a community's settings. Shows the new values immediately, but restores the old ones and
 * rejects if the server refuses the change.
 */
export async function changeCommunitySettings(
  owner: CommunityOwnerIds,
  changes: Partial<CommunityAutoPostSettings>,
): Promise<void> {
  const { queryKey } = communityInfoQuery(owner);
  /** Cancels requests in flight, because their responses may contain the old settings. */
  const cancelFetch = () => queryClient.cancelQueries({ queryKey });

  await cancelFetch();
  try {
    await updateOptimistically<CommunityAutoPostSettings>(hashKey(queryKey), changes, {
      read: () => queryClient.getQueryData(queryKey)?.settings,
      show: (fields) =>
        queryClient.setQueryData(
          queryKey,
          (info) => info && { ...info, settings: { ...info.settings, ...fields } },
        ),
      async send() {
        const savedInfo = await updateCommunitySettings(owner.botId, changes);
        await cancelFetch();
        // Update everything except the settings, because the user may have changed them again
        // during the request. `updateOptimistically` updates the settings.
        queryClient.setQueryData(queryKey, (info) => ({
          ...savedInfo,
          settings: info?.settings ?? savedInfo.settings,
        }));
        return savedInfo.settings;
      },
    });
  } catch (error) {
    // Load the settings again, because the server may have saved the change although the request
    // failed. This also replaces the requests that were cancelled above.
    void queryClient.invalidateQueries({ queryKey, exact: true });
    throw error;
  }
}
