import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { EndedCall } from '@/model';
import { isConnected } from '@/platform/network';
import { hasChatDatabaseLock, isDatabaseInitialized } from '@/store';
import { getOrCreateChatController, type ChatController } from '../ChatController';
import { editMessage } from '../sending/editMessages';
import {
  getUnsummarizedCalls,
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

/**
 * Sets the function that writes a role's memory of a call, and writes the missing memories. The
 * chat screens pass this function when they load, because importing it here would slow down the
 * start of the app.
 */
export function startWritingCallMemories(writeCallMemory: CallMemoryWriter): void {
  callMemoryWriter = writeCallMemory;
  void addCallSummariesToRoleMemories();
}

/** Ids of call messages whose memories are being written, so that no memory is written twice. */
const callMessageIdsBeingSummarized = new Set<string>();

/**
 * Writes the missing memories of calls, including calls before a restart. Never rejects. If a
 * memory cannot be written now, for example because the device is offline, the app tries again
 * later.
 */
export async function addCallSummariesToRoleMemories(): Promise<void> {
  const writeCallMemory = callMemoryWriter;
  if (!writeCallMemory || getUnsummarizedCalls().length === 0) return;
  const isOnline = await isConnected();
  if (!isOnline) return;
  // If another tab owns the chats, do nothing, since that tab writes the memories.
  if (!hasChatDatabaseLock() || !isDatabaseInitialized()) return;
  const roleIds = new Set(getContacts().map(({ id }) => id));
  for (const call of getUnsummarizedCalls()) {
    if (callMessageIdsBeingSummarized.has(call.messageId) || !roleIds.has(call.params.contactId))
      continue;
    void addMemoryOfCall(call, writeCallMemory);
  }
}

/**
 * Writes the memory of one call. Then marks the call's message, so that the chat shows that the
 * role remembers the call. Never rejects.
 */
async function addMemoryOfCall(
  { messageId, params }: UnsummarizedCall,
  writeCallMemory: CallMemoryWriter,
): Promise<void> {
  const chat = getOrCreateChatController(params.contactId);
  callMessageIdsBeingSummarized.add(messageId);
  try {
    // Remove the call from the list as soon as this device has the memory. Otherwise, a restart
    // during the upload would lead to a second memory of the same call.
    const isOnServer = await writeCallMemory(chat, params, () => removeUnsummarizedCall(messageId));
    // `memorySynced` adds the note "call record synced" below the call in the chat. Do not set this
    // field if the upload has failed and only this device has the memory.
    if (!isOnServer || chat.session.aborted) return;
    await editMessage(chat.latest, messageId, { ...params.callRecordAction, memorySynced: true });
  } catch (error) {
    // The memory could not be written. The call stays stored, so the app tries again later.
    logger.warning('[CallRecord] update memory sync hint failed', error);
  } finally {
    callMessageIdsBeingSummarized.delete(messageId);
  }
}
