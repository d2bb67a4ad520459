import { updateOptimistically } from '@/core/events';
import { queryClient } from '@/core/query';
import { updateCommunitySettings, type CommunityOwner, type CommunityServerSettings } from '../api';
import { infoQuery } from './communityQueries';

/** Makes an optimistic update of a community's settings. Rejects if the server rejects it. */
export async function changeSettings(
  owner: CommunityOwner,
  changes: Partial<CommunityServerSettings>,
): Promise<void> {
  const { queryKey } = infoQuery(owner);
  const readInfo = () => queryClient.getQueryData(queryKey);
  // A response that is still in flight may be older than the change.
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
        // The shown settings may contain further changes that have not been sent yet, so keep them.
        const { settings } = readInfo() ?? savedInfo;
        queryClient.setQueryData(queryKey, { ...savedInfo, settings });
        return savedInfo.settings;
      },
    });
  } catch (error) {
    // Load the settings again: the server may have saved the change although the request failed,
    // and an earlier request was cancelled above.
    void queryClient.invalidateQueries({ queryKey, exact: true });
    throw error;
  }
}
