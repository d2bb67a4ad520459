import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { queryKeys } from '@/core/query';
import { changeRole } from '@/core/state';
import type { Contact } from '@/model';
import {
  fetchBotDetail,
  mergeBotDetail,
  pickBotMediaFields,
  pickBotRuntimeFields,
} from '@/roles/contacts';

const FRESH_MS = 60_000;

/** How the role stands on the server, and its pictures there. Nothing when it cannot be read. */
async function readDetail(roleId: string, botId: string): Promise<Partial<Contact> | null> {
  const answer = await fetchBotDetail(botId);
  if (answer.ok) {
    return { ...pickBotRuntimeFields(answer.contact), ...pickBotMediaFields(answer.contact) };
  }
  if (answer.notFound) changeRole(roleId, { sourceDeleted: true });
  return null;
}

/** Brings a role in line with its record on the server, and gives what stands there. */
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
    changeRole(id, (role) => ({
      ...mergeBotDetail(role, data, 'runtime'),
      id: role.id,
      serverId: role.serverId,
      // It belongs to the texts, which come with the role's next chat.
      settingVersion: role.settingVersion,
    }));
  }, [data, isFetching, isAsked, id]);

  return data ?? undefined;
}
