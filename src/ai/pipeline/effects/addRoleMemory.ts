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
   * Why the request has failed. If `synced` is false and there is no error, no request was sent:
   * the text is empty, or the role has no conversation on the server.
   */
  error?: unknown;
}

/**
 * Adds a memory to a role, first on the device and then on the server. Keeps newer memories that
 * `contact` does not contain yet. Never rejects.
 */
export async function addRoleMemory(content: string, contact: Contact): Promise<AddMemoryResult> {
  const signal = getSessionSignal();
  const { id, cid, serverId } = contact;
  const findRole = () =>
    getContacts().find((role) => role.id === id && role.cid === cid && role.serverId === serverId);

  const { synced, error } = await appendAndSyncContactMemory({
    contact,
    content,
    currentMemoryList: getRoleMemories(findRole() ?? contact),
    // Use only the new memory, which is the first item. The other items may be outdated, because
    // the user can edit the role's memories during the request.
    persistMemoryList([memory]) {
      const role = findRole();
      if (!role || signal.aborted) return;
      // Only the server gives ids to memories.
      const isAcceptedByServer = Boolean(memory.id);
      if (isAcceptedByServer) addServerFieldsToMemory(role, memory);
      else storeNewMemory(role, memory);
    },
  });
  return { synced, error };
}

function storeNewMemory(role: Contact, memory: AddedMemory): void {
  storeRoleMemories(role, [memory, ...getRoleMemories(role)]);
}

/**
 * Adds the fields that the server has set to the stored memory, but keeps its text, which the user
 * may have edited in the meantime. A memory that the user has deleted stays deleted.
 */
function addServerFieldsToMemory(role: Contact, memory: AddedMemory): void {
  const acceptedMemories = new Map([[memory.clientMemoryId, memory]]);
  const memories = getRoleMemories(role);
  storeRoleMemories(role, updateMemoriesAcceptedByServer(memories, acceptedMemories));
}

/** A memory that `appendAndSyncContactMemory` has created. */
type AddedMemory = MemoryItem & { clientMemoryId: string };

interface AddRoleMemoryInput {
  contact: Contact;
  content: string;
  /** Newest first. */
  currentMemoryList: readonly MemoryItem[];
  /**
   * Stores the role's memories on the device. The first item is the new memory. Called once before
   * the request, when the new memory has no `id`, and again after the server has accepted the
   * memory and given it an `id`.
   */
  persistMemoryList: (list: [AddedMemory, ...MemoryItem[]]) => void;
}

/**
 * Adds a new memory to the role's list, stores the list on the device, and sends the new memory to
 * the server. Resolves to the new list, newest first. Never rejects.
 */
export async function appendAndSyncContactMemory({
  contact: { cid, serverId },
  content,
  currentMemoryList,
  persistMemoryList,
}: AddRoleMemoryInput): Promise<AddMemoryResult & { memoryList: MemoryItem[] }> {
  const known = normalizeMemoryList(currentMemoryList);
  const memory = {
    content: truncateMemoryContent(content),
    clientMemoryId: createId(),
    clientMemoryTs: getNextClientMemoryTs(known),
  };
  if (!memory.content) return { memoryList: known, synced: false };
  const memoryList: [AddedMemory, ...MemoryItem[]] = [memory, ...known];
  persistMemoryList(memoryList);
  if (!cid || !serverId) return { memoryList, synced: false };

  try {
    const created = await createChatMemory(
      { ...memory, cid, memberId: serverId },
      WITHOUT_ERROR_TOASTS,
    );
    const stored = {
      ...memory,
      id: created.id,
      clientMemoryId: created.clientMemoryId || memory.clientMemoryId,
      clientMemoryTs: created.clientMemoryTs || memory.clientMemoryTs,
    };
    persistMemoryList([stored, ...known]);
    return { memoryList: [stored, ...known], synced: true };
  } catch (error) {
    return { memoryList, synced: false, error };
  }
}
