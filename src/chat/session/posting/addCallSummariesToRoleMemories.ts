import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { Contact, EndedCall } from '@/model';
import { isConnected } from '@/platform/network';
import { getRoleMemories } from '@/roles/memorySync/storeRoleMemories';
import { hasChatDatabaseLock, isDatabaseInitialized } from '@/store';
import { getOrCreateChatController, type ChatController } from '../ChatController';
import { editMessage } from '../sending/editMessages';
import {
  getUnsummarizedCalls,
  markCallAsRemembered,
  removeUnsummarizedCall,
  type UnsummarizedCall,
} from './unsummarizedCalls';

/**
 * Writes a role's memory of a call. `onStored` is called as soon as this device has stored the
 * memory. Resolves to whether the server has stored it, too.
 */
type CallMemoryWriter = (
  chat: ChatController,
  call: EndedCall,
  onStored: () => void,
) => Promise<boolean>;

/** Undefined until the chat screens have loaded. */
let callMemoryWriter: CallMemoryWriter | undefined;

/** Ids of the call messages whose memory is being written, so that no memory is written twice. */
const callMessageIdsInProgress = new Set<string>();

/**
 * Sets the function that writes a role's memory of a call, and writes the missing memories. The
 * chat screens pass this function when they load, because importing it here would slow down the
 * start of the app.
 */
export function startWritingCallMemories(writeCallMemory: CallMemoryWriter): void {
  callMemoryWriter = writeCallMemory;
  void addCallSummariesToRoleMemories();
}

/**
 * Writes the missing memories of calls. Never rejects, and can be called at any time. If a memory
 * cannot be written now, the app tries again later.
 */
export async function addCallSummariesToRoleMemories(): Promise<void> {
  const writeCallMemory = callMemoryWriter;
  if (!writeCallMemory || getUnsummarizedCalls().length === 0) return;
  const isOnline = await isConnected();
  if (!isOnline) return;
  // If another tab owns the chats, do nothing, since that tab writes the memories.
  if (!hasChatDatabaseLock() || !isDatabaseInitialized()) return;
  const roles = new Map(getContacts().map((role) => [role.id, role]));
  for (const call of getUnsummarizedCalls()) {
    const role = roles.get(call.params.contactId);
    if (role && !callMessageIdsInProgress.has(call.messageId)) {
      void writeMissingMemory(call, role, writeCallMemory);
    }
  }
}

/**
 * Writes the role's memory of a call, unless this device has already stored it. Never rejects.
 * The app calls this function again until the server has the memory, too.
 */
async function writeMissingMemory(
  { messageId, params, isRemembered }: UnsummarizedCall,
  role: Contact,
  writeCallMemory: CallMemoryWriter,
): Promise<void> {
  callMessageIdsInProgress.add(messageId);
  try {
    const chat = getOrCreateChatController(role.id);
    const isOnServer = isRemembered
      ? hasServerAllMemories(role)
      : await writeCallMemory(chat, params, () => markCallAsRemembered(messageId));
    if (!isOnServer || chat.session.aborted) return;
    await editMessage(chat.latest, messageId, { ...params.callRecordAction, memorySynced: true });
    removeUnsummarizedCall(messageId);
  } catch (error) {
    logger.warning('[CallRecord] Failed to write the memory of a call:', error);
  } finally {
    callMessageIdsInProgress.delete(messageId);
  }
}

/** Memories get their `id` from the server. */
const hasServerAllMemories = (role: Contact): boolean =>
  getRoleMemories(role).every(({ id }) => Boolean(id));
