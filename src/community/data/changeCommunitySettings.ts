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

  // A running request may load the old settings, so cancel it.
  await queryClient.cancelQueries(infoFilter);
  try {
    await updateOptimistically<CommunityAutoPostSettings>(hashKey(queryKey), changes, {
      read: () => queryClient.getQueryData(queryKey)?.settings,
      show: (settings) =>
        queryClient.setQueryData(
          queryKey,
          (shown) => shown && { ...shown, settings: { ...shown.settings, ...settings } },
        ),
      async send() {
        const { settings, ...otherInfo } = await updateCommunitySettings(owner.botId, changes);
        await queryClient.cancelQueries(infoFilter);
        // Store `otherInfo`, because a cancelled request may have been loading it. Keep the shown
        // settings, because the user may have changed them again.
        queryClient.setQueryData(queryKey, (shown) => ({ settings, ...shown, ...otherInfo }));
        return settings;
      },
    });
  } catch (error) {
    // The server may have saved the change even though the request failed, so reload the info.
    void queryClient.invalidateQueries(infoFilter);
    throw error;
  }
}
