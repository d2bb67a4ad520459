import { changeAtOnce } from '@/core/events';
import { queryClient } from '@/core/query';
import { updateCommunitySettings, type CommunityOwner, type CommunityServerSettings } from '../api';
import { infoQuery } from './communityQueries';

/** Changes the switches of a community at once, and back again when the server refuses. */
export async function changeSettings(
  owner: CommunityOwner,
  changes: Partial<CommunityServerSettings>,
): Promise<void> {
  const { queryKey } = infoQuery(owner);
  const readInfo = () => queryClient.getQueryData(queryKey);
  // What is being read may be older than the change.
  await queryClient.cancelQueries({ queryKey });
  try {
    await changeAtOnce<CommunityServerSettings>(queryKey.join('/'), changes, {
      read: () => readInfo()?.settings,
      show: (fields) =>
        queryClient.setQueryData(
          queryKey,
          (info) => info && { ...info, settings: { ...info.settings, ...fields } },
        ),
      async send() {
        const answer = await updateCommunitySettings(owner.botId, changes);
        // Other switches may show a change that the server has not heard of yet.
        const { settings } = readInfo() ?? answer;
        queryClient.setQueryData(queryKey, { ...answer, settings });
        return answer.settings;
      },
    });
  } catch (failure) {
    // The server may have taken it all the same, and what was being read was given up.
    void queryClient.invalidateQueries({ queryKey, exact: true });
    throw failure;
  }
}
