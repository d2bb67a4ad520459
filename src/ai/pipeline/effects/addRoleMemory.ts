import { getSessionSignal } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import {
  getRoleMemories,
  storeRoleMemories,
  updateMemoriesAcceptedByServer,
} from '@/roles/memorySync';
import { createMemory, sendNewMemory } from './newMemory';

type AddMemoryOutcome =
  /** The server has stored the memory. */
  | { kind: 'sent' }
  /** Nothing was sent: the text is empty, or the role has no conversation on the server. */
  | { kind: 'notSent' }
  /** The memory could not be stored on the device, or the request to the server has failed. */
  | { kind: 'failed'; error: unknown };

/**
 * Adds a memory on the device and on the server. `role` must be the role's current record. Never
 * rejects: if the request fails, the app sends the memory again later.
 */
export async function addRoleMemory(
  content: string,
  role: Contact,
  onStored?: () => void,
): Promise<AddMemoryOutcome> {
  const session = getSessionSignal();
  const knownMemories = getRoleMemories(role);
  const memory = createMemory(content, knownMemories);
  if (!memory.content) return { kind: 'notSent' };
  try {
    // `pendingUpdate` marks the memory as unsent.
    storeRoleMemories(role, [{ ...memory, pendingUpdate: true }, ...knownMemories]);
    onStored?.();
    const acceptedMemory = await sendNewMemory(memory, role);
    if (!acceptedMemory) return { kind: 'notSent' };
    if (!session.aborted) markMemoryAsSent(role, memory.clientMemoryId, acceptedMemory);
    return { kind: 'sent' };
  } catch (error) {
    return { kind: 'failed', error };
  }
}

/**
 * Adds the server's fields to a stored memory. Keeps what the user has changed during the request:
 * an edited text stays unsent, and a deleted memory or role stays deleted.
 */
function markMemoryAsSent(
  { id, cid, serverId }: Contact,
  clientMemoryId: string,
  acceptedMemory: MemoryItem,
): void {
  const currentRole = getContacts().find(
    (role) => role.id === id && role.cid === cid && role.serverId === serverId,
  );
  if (!currentRole) return;
  const acceptedMemories = new Map([[clientMemoryId, acceptedMemory]]);
  const memories = getRoleMemories(currentRole);
  storeRoleMemories(currentRole, updateMemoriesAcceptedByServer(memories, acceptedMemories));
}
