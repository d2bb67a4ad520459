import { logger } from '@/core/diagnostics';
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
  /** The device and the server have stored the memory. */
  | 'sent'
  /** Only the device has stored the memory. The app sends it to the server later. */
  | 'storedOnDevice'
  /** The text is empty, the role was deleted, or the device could not store the memory. */
  | 'notStored';

/**
 * Adds a memory to a role, first on the device and then on the server. Calls `onStored` as soon as
 * the device has stored the memory. Never rejects.
 */
export async function addRoleMemory(
  content: string,
  roleId: string,
  onStored?: () => void,
): Promise<AddMemoryOutcome> {
  const session = getSessionSignal();
  const role = getContacts().find(({ id }) => id === roleId);
  if (!role) return 'notStored';
  const knownMemories = getRoleMemories(role);
  const memory = createMemory(content, knownMemories);
  if (!memory.content) return 'notStored';
  let outcome: AddMemoryOutcome = 'notStored';
  try {
    // `pendingUpdate` marks the memory as unsent.
    storeRoleMemories(role, [{ ...memory, pendingUpdate: true }, ...knownMemories]);
    outcome = 'storedOnDevice';
    onStored?.();
    const acceptedMemory = await sendNewMemory(memory, role);
    if (acceptedMemory) {
      outcome = 'sent';
      if (!session.aborted) markMemoryAsSent(role, memory.clientMemoryId, acceptedMemory);
    }
  } catch (error) {
    logger.warning('Failed to add a memory to a role:', error);
  }
  return outcome;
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
