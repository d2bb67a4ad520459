import { logger } from '@/core/diagnostics';
import { getContacts } from '@/core/state';
import type { CallParams } from '@/model';
import { isConnected } from '@/platform/network';
import { hasChatsLock, isDatabaseInitialized } from '@/store';
import { getOpenOrClosedChat, type OpenChat } from '../OpenChat';
import { editMessage } from '../sending/editMessages';
import {
  getUnsummarizedCalls,
  removeUnsummarizedCall,
  type UnsummarizedCall,
} from './unsummarizedCalls';

/**
 * Writes a role's memory of a call. Resolves to whether the server has stored the memory.
 * `onStored` is called as soon as this device has stored it.
 */
type CallMemoryWriter = (
  chat: OpenChat,
  call: CallParams,
  onStored: () => void,
) => Promise<boolean>;

/** Undefined until the chat screens have loaded. */
let callMemoryWriter: CallMemoryWriter | undefined;

/**
 * Sets the function that writes a role's memory of a call (`addCallMemory`), and writes the missing
 * memories. This file does not import the function, because its long prompt would slow down the
 * start of the app. `src/chat/session/index.ts` sets it when the chat screens load, soon after the
 * start.
 */
export function setCallMemoryWriter(addCallMemory: CallMemoryWriter): void {
  callMemoryWriter = addCallMemory;
  void addMissingCallMemories();
}

/** Ids of call messages whose memories are being written. */
const messageIdsInProgress = new Set<string>();

/**
 * Writes the missing memories of calls, including those from before a restart. Does nothing
 * offline, since the summary needs the server. Never rejects: a memory that could not be written is
 * tried again after the next call, at the next start, or when the network returns.
 */
export async function addMissingCallMemories(): Promise<void> {
  const addCallMemory = callMemoryWriter;
  if (!addCallMemory || getUnsummarizedCalls().length === 0) return;
  const isOnline = await isConnected();
  if (!isOnline) return;
  // If another tab owns the chats, do nothing, since that tab writes the memories.
  if (!hasChatsLock() || !isDatabaseInitialized()) return;
  const roleIds = new Set(getContacts().map(({ id }) => id));
  for (const call of getUnsummarizedCalls()) {
    if (messageIdsInProgress.has(call.messageId) || !roleIds.has(call.params.contactId)) continue;
    void addMemoryOfCall(call, addCallMemory);
  }
}

/**
 * Writes the memory of one call, and then marks the call's message, which tells the user that the
 * role remembers the call. Never rejects.
 */
async function addMemoryOfCall(
  { messageId, params }: UnsummarizedCall,
  addCallMemory: CallMemoryWriter,
): Promise<void> {
  const chat = getOpenOrClosedChat(params.contactId);
  messageIdsInProgress.add(messageId);
  try {
    const isOnServer = await addCallMemory(chat, params, () => removeUnsummarizedCall(messageId));
    // If only the upload of the memory has failed, the role remembers the call, but the message is
    // never marked.
    if (!isOnServer || chat.session.aborted) return;
    await editMessage(chat.latest, messageId, { ...params.callRecordAction, memorySynced: true });
  } catch (error) {
    logger.warning('[CallRecord] update memory sync hint failed', error);
  } finally {
    messageIdsInProgress.delete(messageId);
  }
}
