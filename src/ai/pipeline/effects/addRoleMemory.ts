import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import {
  getNextClientMemoryTs,
  normalizeMemoryList,
  truncateMemoryContent,
} from '@/roles/memories';
import {
  createChatMemory,
  getRoleMemories,
  storeRoleMemories,
  updateMemoriesAcceptedByServer,
} from '@/roles/memorySync';

/**
 * The result of adding a memory. The device keeps the memory even if the server has not stored it.
 */
interface AddMemoryResult {
  /** Whether the server has stored the memory. */
  synced: boolean;
  /**
   * Why the memory could not be stored or sent. If `synced` is false and there is no error, no
   * request was sent: the text is empty, or the role has no conversation on the server.
   */
  error?: unknown;
}

type NewMemory = MemoryItem & { clientMemoryId: string; clientMemoryTs: number };

/**
 * Adds a memory to a role, first on the device and then on the server. `onStored` is called as soon
 * as the device has stored the memory. Never rejects.
 */
export async function addRoleMemory(
  content: string,
  { id, cid, serverId }: Contact,
  onStored?: () => void,
): Promise<AddMemoryResult> {
  const signal = getSessionSignal();
  // Read the role again before each change, because the user can edit the role's memories, delete
  // the role or sign out during the request.
  const findRole = () =>
    signal.aborted
      ? undefined
      : getContacts().find(
          (role) => role.id === id && role.cid === cid && role.serverId === serverId,
        );

  const role = findRole();
  if (!role) return { synced: false };
  const knownMemories = getRoleMemories(role);
  const memory = createMemory(content, knownMemories);
  if (!memory.content) return { synced: false };
  try {
    // `pendingUpdate` marks the memory as unsent, so that the app sends it again after a failure.
    storeRoleMemories(role, [{ ...memory, pendingUpdate: true }, ...knownMemories]);
    onStored?.();
    const acceptedMemory = await sendNewMemory(memory, role);
    if (!acceptedMemory) return { synced: false };

    const currentRole = findRole();
    if (currentRole) addServerFieldsToMemory(currentRole, memory.clientMemoryId, acceptedMemory);
    return { synced: true };
  } catch (error) {
    return { synced: false, error };
  }
}

const createMemory = (content: string, knownMemories: readonly MemoryItem[]): NewMemory => ({
  content: truncateMemoryContent(content),
  clientMemoryId: createId(),
  clientMemoryTs: getNextClientMemoryTs(knownMemories),
});

/**
 * Sends a new memory to the server. Resolves to the memory with the fields that the server has set,
 * or to undefined if the role has no conversation on the server.
 */
async function sendNewMemory(
  memory: NewMemory,
  { cid, serverId }: Contact,
): Promise<MemoryItem | undefined> {
  if (!cid || !serverId) return undefined;
  const created = await createChatMemory(
    { ...memory, cid, memberId: serverId },
    WITHOUT_ERROR_TOASTS,
  );
  return {
    ...memory,
    id: created.id,
    clientMemoryId: created.clientMemoryId || memory.clientMemoryId,
    clientMemoryTs: created.clientMemoryTs || memory.clientMemoryTs,
  };
}

/**
 * Copies the ids and the time from the server into the stored memory, and marks the memory as sent.
 * If the user has edited the text in the meantime, keeps the new text, and the memory stays unsent.
 * A memory that the user has deleted stays deleted.
 */
function addServerFieldsToMemory(
  role: Contact,
  clientMemoryId: string,
  acceptedMemory: MemoryItem,
): void {
  const acceptedMemories = new Map([[clientMemoryId, acceptedMemory]]);
  const memories = getRoleMemories(role);
  storeRoleMemories(role, updateMemoriesAcceptedByServer(memories, acceptedMemories));
}

interface AppendMemoryInput {
  contact: Contact;
  content: string;
  /** Newest first. */
  currentMemoryList: readonly MemoryItem[];
  /**
   * Stores the role's memories on the device. Called before the request, and again when the server
   * has accepted the new memory, which is the first item.
   */
  persistMemoryList: (list: MemoryItem[]) => void;
}

/**
 * Like `addRoleMemory`, but stores the memories with `persistMemoryList`: once before the request,
 * and again when the server has accepted the new memory. Resolves to the new list, newest first.
 * Never rejects.
 *
 * Do not change the role's memories during the request, because the second call would overwrite the
 * changes.
 */
export async function appendAndSyncContactMemory({
  contact,
  content,
  currentMemoryList,
  persistMemoryList,
}: AppendMemoryInput): Promise<AddMemoryResult & { memoryList: MemoryItem[] }> {
  const knownMemories = normalizeMemoryList(currentMemoryList);
  const memory = createMemory(content, knownMemories);
  if (!memory.content) return { memoryList: knownMemories, synced: false };
  const memoryList = [memory, ...knownMemories];
  try {
    persistMemoryList(memoryList);
    const acceptedMemory = await sendNewMemory(memory, contact);
    if (!acceptedMemory) return { memoryList, synced: false };

    const acceptedList = [acceptedMemory, ...knownMemories];
    persistMemoryList(acceptedList);
    return { memoryList: acceptedList, synced: true };
  } catch (error) {
    return { memoryList, synced: false, error };
  }
}
