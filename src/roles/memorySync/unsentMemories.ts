import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { IN_THE_BACKGROUND } from '../contacts/backgroundRequest';
import { getDeletedMemories } from './deletedMemories';
import { isContactMemorySyncPaused } from './pause';
import { sendMemories, type MemoryChanges } from './sendMemories';
import { getStoredMemoryList } from './storeMemoryList';
import { getMemorySyncProgress } from './syncProgress';

/** Whether the server has yet to take the memory, or its newest words. */
export const isUnsent = ({ id, clientMemoryId, pendingUpdate, syncFailedReason }: MemoryItem) =>
  !!clientMemoryId && (!!pendingUpdate || (!id && !syncFailedReason));

/** What the server should know of a role's memories by now, and does not. */
function getUnsentChanges(role: Contact): MemoryChanges {
  const { cid = '' } = role;
  // Until the upload of older memories is over, it takes care of what no request has failed for.
  const isUploading = getMemorySyncProgress().status !== 'done';
  const unsent = getStoredMemoryList(role).filter(
    (item) => isUnsent(item) && (!!item.pendingUpdate || !isUploading),
  );
  return {
    creates: unsent.filter(({ id }) => !id),
    updates: unsent.filter(({ id }) => id),
    deletions: getDeletedMemories(cid).map((clientMemoryId) => ({ clientMemoryId, content: '' })),
  };
}

/** Whether there is something to send, and a conversation that can take it. */
export const hasUnsentMemories = (role: Contact): boolean =>
  !!role.cid &&
  !!role.serverId &&
  Object.values(getUnsentChanges(role)).some(({ length }) => length > 0);

/** The role as it is when its turn has come: it may have come to remember more. */
const findRole = (role: Contact): Contact => getContacts().find(({ id }) => id === role.id) ?? role;

export async function sendChanges(role: Contact): Promise<void> {
  await sendMemories(role, () => getUnsentChanges(findRole(role)), IN_THE_BACKGROUND);
}

/** Sends what has failed before, without a word. Answers whether there was anything. */
export async function sendUnsentMemories(role: Contact): Promise<boolean> {
  if (isContactMemorySyncPaused() || !hasUnsentMemories(role)) return false;
  await sendChanges(role);
  return true;
}

export async function sendAllUnsentMemories(signal: AbortSignal): Promise<void> {
  for (const role of getContacts()) {
    if (signal.aborted) return;
    await sendUnsentMemories(role);
  }
}
