import { QUIETLY, type ApiRequestOptions } from '@/core/api';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { getDeletedMemories } from './deletedMemories';
import { getMemoryListByCid } from './memoryCache';
import { isContactMemorySyncPaused } from './pause';
import { sendMemories, type MemoryChanges } from './sendMemories';

/** Nobody waits for the answers, except a save that may have to wait its turn. */
const IN_THE_BACKGROUND: ApiRequestOptions = { ...QUIETLY, timeout: 15_000 };

/** What an earlier request should have brought to the server. */
function getUnsentChanges(cid: string): MemoryChanges {
  const unsent = getMemoryListByCid(cid).filter(
    ({ clientMemoryId, pendingUpdate }) => clientMemoryId && pendingUpdate,
  );
  return {
    creates: unsent.filter(({ id }) => !id),
    updates: unsent.filter(({ id }) => id),
    deletions: getDeletedMemories(cid).map((clientMemoryId) => ({ clientMemoryId, content: '' })),
  };
}

/** Sends what has failed before, without a word. Answers whether there was anything. */
export async function sendUnsentMemories(role: Contact): Promise<boolean> {
  const { cid, serverId } = role;
  if (!cid || !serverId || isContactMemorySyncPaused()) return false;
  if (Object.values(getUnsentChanges(cid)).every(({ length }) => length === 0)) return false;
  await sendMemories(role, () => getUnsentChanges(cid), IN_THE_BACKGROUND);
  return true;
}

export async function sendAllUnsentMemories(isOver: () => boolean): Promise<void> {
  for (const role of getContacts()) {
    if (isOver()) return;
    await sendUnsentMemories(role);
  }
}
