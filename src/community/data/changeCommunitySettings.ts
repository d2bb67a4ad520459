import { updateOptimistically } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  updateCommunitySettings,
  type CommunityInfo,
  type CommunityOwner,
  type CommunityServerSettings,
} from '../api';
import { communityInfoQuery } from './communityQueries';

/**
 * Stores the server's new info, but keeps the settings that are in the cache now: the user may have
 * changed other settings in the meantime.
 */
function storeInfoExceptSettings(owner: CommunityOwner, savedInfo: CommunityInfo): void {
  const { queryKey } = communityInfoQuery(owner);
  const { settings } = queryClient.getQueryData(queryKey) ?? savedInfo;
  queryClient.setQueryData(queryKey, { ...savedInfo, settings });
}

/**
 * Makes an optimistic update of a community's settings. Rejects if the server rejects the change.
 */
export async function changeCommunitySettings(
  owner: CommunityOwner,
  changes: Partial<CommunityServerSettings>,
): Promise<void> {
  const { queryKey } = communityInfoQuery(owner);
  const readInfo = () => queryClient.getQueryData(queryKey);

  // Cancel requests in flight, because their responses may contain the old settings.
  await queryClient.cancelQueries({ queryKey });
  try {
    await updateOptimistically<CommunityServerSettings>(queryKey.join('/'), changes, {
      read: () => readInfo()?.settings,
      show: (fields) =>
        queryClient.setQueryData(
          queryKey,
          (info) => info && { ...info, settings: { ...info.settings, ...fields } },
        ),
      async send() {
        const savedInfo = await updateCommunitySettings(owner.botId, changes);
        storeInfoExceptSettings(owner, savedInfo);
        // The server returns all settings, but `updateOptimistically` applies only the changed
        // ones.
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
