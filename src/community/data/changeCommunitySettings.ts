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
  const infoFilter = { queryKey, exact: true };
  // The response of a running request may contain the old settings.
  const cancelRunningRequest = () => queryClient.cancelQueries(infoFilter);

  await cancelRunningRequest();
  try {
    await updateOptimistically<CommunityAutoPostSettings>(hashKey(queryKey), changes, {
      read: () => queryClient.getQueryData(queryKey)?.settings,
      show: (settings) =>
        queryClient.setQueryData(
          queryKey,
          (info) => info && { ...info, settings: { ...info.settings, ...settings } },
        ),
      async send() {
        const savedInfo = await updateCommunitySettings(owner.botId, changes);
        await cancelRunningRequest();
        // Store the rest of the info, which the cancelled request would have loaded. Keep the shown
        // settings, because the user may have changed them again.
        queryClient.setQueryData(queryKey, (info) => ({
          ...info,
          ...savedInfo,
          settings: info?.settings ?? savedInfo.settings,
        }));
        return savedInfo.settings;
      },
    });
  } catch (error) {
    // The server may have saved the change even though the request failed, so reload the info.
    void queryClient.invalidateQueries(infoFilter);
    throw error;
  }
}
