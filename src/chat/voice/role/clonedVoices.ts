import type { InfiniteData } from '@tanstack/react-query';
import { isRefused } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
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

async function changeList(change: (profiles: VoiceProfile[]) => VoiceProfile[]): Promise<void> {
  // A page that was read before the change must not bring the old state back.
  await queryClient.cancelQueries({ queryKey: QUERY_KEY });
  queryClient.setQueryData<InfiniteData<VoiceProfilePage, string>>(
    QUERY_KEY,
    (data) =>
      data && {
        ...data,
        pages: data.pages.map((page) => ({ ...page, profiles: change(page.profiles) })),
      },
  );
}

export async function renameVoice({ id }: VoiceProfile, title: string): Promise<void> {
  const signal = getSessionSignal();
  await voiceApi.updateProfile(id, { title });
  if (signal.aborted) return;
  await changeList((profiles) =>
    profiles.map((profile) => (profile.id === id ? { ...profile, title } : profile)),
  );
}

/** Roles that spoke with the voice fall silent, here at once and then on the server. */
async function silenceRoles(voiceId: string): Promise<void> {
  const speakers = getContacts().filter(({ voice }) => voice?.voiceId === voiceId);
  setContacts((contacts) => disableVoiceOnContactsUsingVoiceId(contacts, voiceId));
  await Promise.allSettled(
    speakers.map(({ serverId }) =>
      updateContactToServer({ serverId, updateInfo: { voice: { frequency: 'never' } } }),
    ),
  );
}

export async function deleteVoice({ id, voiceId }: VoiceProfile): Promise<void> {
  const signal = getSessionSignal();
  try {
    await voiceApi.deleteProfile(id);
  } catch (error) {
    // The answer to an earlier try was lost, or another device was faster.
    if (!isRefused(error, [404])) throw error;
  }
  if (signal.aborted) return;
  await changeList((profiles) => profiles.filter((profile) => profile.id !== id));
  queryClient.setQueryData<VoiceProfileStats>(
    voiceStatsQuery.queryKey,
    (stats) => stats && { ...stats, currentCount: Math.max(0, stats.currentCount - 1) },
  );
  if (!signal.aborted) await silenceRoles(voiceId);
}
