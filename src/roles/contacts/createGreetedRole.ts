import { isRefused } from '@/core/api';
import { AbortedError, getSessionSignal } from '@/core/events';
import { MessageRepository } from '@/store';
import { deleteAllChatMessages } from '@/store/sync';
import type { BotRecord } from './botRecord';
import type { ContactChanges } from './convertToServer';
import { createContactToServer } from './serverContacts';
import { storeGreeting } from './storeGreeting';

interface Greeting {
  text?: string;
  time: number;
}

/**
 * Puts a new role on the server after it has said its first words: when no answer comes, the role
 * itself may still come with the next start, and must not be mute then.
 */
export async function createGreetedRole(
  role: ContactChanges & { id: string },
  { text, time }: Greeting,
): Promise<BotRecord> {
  const signal = getSessionSignal();
  // An earlier try, which got no answer, may have left other ones there; a talk stays.
  const isNew = await MessageRepository.getCount(role.id).then(
    (count) => count <= 1,
    () => false,
  );
  if (isNew) {
    await deleteAllChatMessages(role.id);
    await storeGreeting(role.id, text, time);
  }
  if (signal.aborted) throw new AbortedError();
  try {
    return await createContactToServer(role);
  } catch (error) {
    if (isNew && isRefused(error) && !signal.aborted) await deleteAllChatMessages(role.id);
    throw error;
  }
}
