import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { updateRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  mergeBotDetail,
  pickBotMediaFields,
  pickBotRuntimeFields,
} from '@/roles/contacts';

const STALE_TIME_MS = 60_000;

/**
 * Fetches the role's state and images from the server. Never rejects: resolves to null if the
 * request fails.
 */
async function fetchDetail(roleId: string, botId: string): Promise<Partial<Contact> | null> {
  const detail = await fetchBotDetail(botId);
  if (detail.ok) {
    return { ...pickBotRuntimeFields(detail.contact), ...pickBotMediaFields(detail.contact) };
  }
  if (detail.notFound) updateRole(roleId, { sourceDeleted: true });
  return null;
}

/**
 * Fetches the role's state and images from the server, stores them in the role, and returns them.
 * Returns undefined until the data has been loaded.
 */
export function useBotDetail(contact: Contact | undefined, botId: string | undefined) {
  const id = contact?.id ?? '';
  const isEnabled = !!contact && !!botId && !contact.sourceDeleted;
  const { data, isFetching } = useQuery({
    queryKey: [queryKeys.botDetail, botId],
    queryFn: () => fetchDetail(id, botId ?? ''),
    staleTime: STALE_TIME_MS,
    enabled: isEnabled,
  });

  useEffect(() => {
    if (!data || isFetching || !isEnabled) return;
    updateRole(id, (role) => ({
      ...mergeBotDetail(role, data, 'runtime'),
      id: role.id,
      serverId: role.serverId,
      // Keep the old version, because it belongs to the role's texts, which are not updated here.
      settingVersion: role.settingVersion,
    }));
  }, [data, isFetching, isEnabled, id]);

  return data ?? undefined;
}
