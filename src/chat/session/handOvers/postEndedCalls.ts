import { logger } from '@/core/diagnostics';
import { callParamsAtom, getContacts } from '@/core/state';
import type { CallParams } from '@/model';
import { isConnected } from '@/platform/network';
import { isDatabaseInitialized, ownsChats } from '@/store';
import { getOpenOrClosedChat, type OpenChat } from '../OpenChat';
import { editMessage } from '../sending/editMessages';
import { postToChat } from '../sending/postToChat';
import { takeItemsForKnownRoles } from './takeItemsForKnownRoles';
import {
  getCallsWithoutMemory,
  removeCallWithoutMemory,
  storeCallWithoutMemory,
  type CallWithoutMemory,
} from './callsWithoutMemory';

/**
 * Writes a role's memory of a call. Resolves to whether the server has stored the memory.
 * `onStored` is called as soon as this device has stored it.
 */
type CallMemoryWriter = (
  chat: OpenChat,
  call: CallParams,
  onStored: () => void,
) => Promise<boolean>;

/**
 * Sets the function that writes a role's memory of a call. The chat screens call this when they
 * load. Importing the function here would slow down the start of the app, because of its long
 * prompt.
 */
export const setAddCallMemory = (addCallMemory: CallMemoryWriter): void =>
  resolveAddCallMemory(addCallMemory);

let resolveAddCallMemory: (addCallMemory: CallMemoryWriter) => void;
const addCallMemoryPromise = new Promise<CallMemoryWriter>((resolve) => {
  resolveAddCallMemory = resolve;
});

/**
 * Posts ended calls to their chats. Roles do not reply to calls, but get a memory of each answered
 * call.
 */
export function postEndedCalls(): void {
  for (const params of takeItemsForKnownRoles(callParamsAtom)) {
    const { contactId, callRecordAction: call } = params;
    const { messages, stored } = postToChat(contactId, [JSON.stringify(call)], {
      owesReply: false,
    });
    if (call.status !== 'connected') continue;
    storeCallWithoutMemory({ messageId: messages[0]!.id, params });
    void stored.then(addMissingCallMemories);
  }
}

/** Ids of call messages whose memories are being written. */
const messageIdsInProgress = new Set<string>();

/**
 * Writes the missing memories of calls, including those from before a restart. Does nothing
 * offline, since the summary needs the server. Never rejects: a memory that could not be written is
 * tried again after the next call, at the next start, or when the network returns.
 */
export async function addMissingCallMemories(): Promise<void> {
  if (getCallsWithoutMemory().length === 0) return;
  const isOnline = await isConnected();
  if (!isOnline) return;
  const addCallMemory = await addCallMemoryPromise;
  // If another tab owns the chats, that tab writes the memories.
  if (!ownsChats() || !isDatabaseInitialized()) return;
  const roleIds = new Set(getContacts().map(({ id }) => id));
  for (const call of getCallsWithoutMemory()) {
    if (messageIdsInProgress.has(call.messageId) || !roleIds.has(call.params.contactId)) continue;
    messageIdsInProgress.add(call.messageId);
    void addMemoryOfCall(call, addCallMemory).finally(() =>
      messageIdsInProgress.delete(call.messageId),
    );
  }
}

async function addMemoryOfCall(
  { messageId, params }: CallWithoutMemory,
  addCallMemory: CallMemoryWriter,
): Promise<void> {
  const chat = getOpenOrClosedChat(params.contactId);
  try {
    const isKnown = await addCallMemory(chat, params, () => removeCallWithoutMemory(messageId));
    if (!isKnown || chat.session.aborted) return;
    await editMessage(chat.latest, messageId, { ...params.callRecordAction, memorySynced: true });
  } catch (error) {
    logger.warning('[CallRecord] update memory sync hint failed', error);
  }
}
