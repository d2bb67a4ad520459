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

const FRESH_MS = 60_000;

/** Fetches the role's state and images from the server. Returns null if that fails. */
async function readDetail(roleId: string, botId: string): Promise<Partial<Contact> | null> {
  const answer = await fetchBotDetail(botId);
  if (answer.ok) {
    return { ...pickBotRuntimeFields(answer.contact), ...pickBotMediaFields(answer.contact) };
  }
  if (answer.notFound) updateRole(roleId, { sourceDeleted: true });
  return null;
}

/** Updates a role with its state and images on the server, and returns these. */
export function useBotDetail(contact: Contact | undefined, botId: string | undefined) {
  const id = contact?.id ?? '';
  const isAsked = !!contact && !!botId && !contact.sourceDeleted;
  const { data, isFetching } = useQuery({
    queryKey: [queryKeys.botDetail, botId],
    queryFn: () => readDetail(id, botId ?? ''),
    staleTime: FRESH_MS,
    enabled: isAsked,
  });

  useEffect(() => {
    if (!data || isFetching || !isAsked) return;
    updateRole(id, (role) => ({
      ...mergeBotDetail(role, data, 'runtime'),
      id: role.id,
      serverId: role.serverId,
      // The version belongs to the role's texts, which are not updated here.
      settingVersion: role.settingVersion,
    }));
  }, [data, isFetching, isAsked, id]);

  return data ?? undefined;
}
