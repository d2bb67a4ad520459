import type { InfiniteData } from '@tanstack/react-query';
import { isRejectedByServer } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import { disableVoiceOnContactsUsingVoiceId, updateContactToServer } from '@/roles/contacts';
import {
  voiceApi,
  type VoiceProfile,
  type VoiceProfilePage,
  type VoiceProfileStats,
} from '../service/voiceApi';

const PAGE_SIZE = 10;
const QUERY_KEY = [queryKeys.clonedVoices];

export const clonedVoicesQuery = {
  queryKey: QUERY_KEY,
  queryFn: ({ pageParam }: { pageParam: string }) =>
    voiceApi.getList({ limit: PAGE_SIZE, loadMoreKey: pageParam }),
  initialPageParam: '',
  getNextPageParam: ({ loadMoreKey }: VoiceProfilePage) => loadMoreKey || undefined,
};

export const voiceStatsQuery = {
  queryKey: [queryKeys.voiceStats],
  queryFn: voiceApi.getStats,
};

async function updateCachedVoices(
  update: (profiles: VoiceProfile[]) => VoiceProfile[],
): Promise<void> {
  // Cancel requests for the list that are still in flight, because their responses would replace
  // the updated list with an old one.
  await queryClient.cancelQueries({ queryKey: QUERY_KEY });
  queryClient.setQueryData<InfiniteData<VoiceProfilePage, string>>(QUERY_KEY, (data) => {
    if (!data) return undefined;
    const pages = data.pages.map((page) => ({ ...page, profiles: update(page.profiles) }));
    return { ...data, pages };
  });
}

const showRenameError = (text: string, id: string) =>
  toast.error(i18n.t(text), { id, providerKey: MODAL_TOAST_PROVIDER });

/**
 * Renames a voice. Resolves to false if the new title is unchanged or not allowed. The user has
 * then seen the reason. Rejects if a request fails.
 */
export async function renameVoice({ id, title: oldTitle }: VoiceProfile, title: string) {
  if (title === oldTitle) return false;
  if (!title) {
    showRenameError('请输入音色名称', 'rename-voice-empty');
    return false;
  }
  const signal = getSessionSignal();
  const { isApproved } = await checkText(title, 'NICKNAME_INPUT');
  if (!isApproved) {
    showRenameError('音色名称包含敏感词，请修改后重试', 'rename-voice-sensitive');
    return false;
  }
  await voiceApi.updateProfile(id, { title });
  if (signal.aborted) return true;
  await updateCachedVoices((profiles) =>
    profiles.map((profile) => (profile.id === id ? { ...profile, title } : profile)),
  );
  return true;
}

/**
 * Turns off voice messages for all roles that use the voice, on this device and on the server.
 * Never rejects: if a request fails, the role still has the voice on the server.
 */
async function disableVoiceOfRoles(voiceId: string): Promise<void> {
  const roles = getContacts().filter(({ voice }) => voice?.voiceId === voiceId);
  setContacts((contacts) => disableVoiceOnContactsUsingVoiceId(contacts, voiceId));
  await Promise.allSettled(
    roles.map(({ serverId }) =>
      updateContactToServer({ serverId, updateInfo: { voice: { frequency: 'never' } } }),
    ),
  );
}

/**
 * Deletes a voice, and then removes the voice from all roles that use it. Rejects if the server
 * cannot delete the voice.
 */
export async function deleteVoice({ id, voiceId }: VoiceProfile): Promise<void> {
  const signal = getSessionSignal();
  try {
    await voiceApi.deleteProfile(id);
  } catch (error) {
    // A response with status 404 means that the voice is already deleted.
    const isGone = isRejectedByServer(error, [404]);
    if (!isGone) throw error;
  }
  if (signal.aborted) return;
  await updateCachedVoices((profiles) => profiles.filter((profile) => profile.id !== id));
  queryClient.setQueryData<VoiceProfileStats>(voiceStatsQuery.queryKey, (stats) => {
    if (!stats) return undefined;
    return { ...stats, currentCount: Math.max(0, stats.currentCount - 1) };
  });
  if (!signal.aborted) await disableVoiceOfRoles(voiceId);
}
