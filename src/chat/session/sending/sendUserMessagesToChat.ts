import type { MessageType } from '@/ai';
import { getChatSignal } from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles/unread';
import { getOrCreateChatController, type ChatController } from '../ChatController';
import { showMessages } from '../reading/showMessages';
import { recordPendingReply } from '../replies/pendingReplies';
import { createAndShowUserMessages } from './createAndShowUserMessages';
import { storeMessages } from './storeMessages';
import { trackSendMessage } from './trackSendMessage';
import { syncMultipleMessages, uploadMessage } from './uploads';

interface SendUserMessagesOptions {
  /** The message type for analytics. If absent, no event is sent. */
  type?: MessageType;
  /**
   * Whether the role has to reply. If the chat is closed, the reply is requested when the chat is
   * next opened.
   */
  owesReply?: boolean;
}

interface MessagesBeingStored {
  messages: LocalMessage[];
  /**
   * Resolves to true if the database has stored all messages, and the user is still signed in. If
   * the database has failed or is not open yet, the offline queue stores the messages later.
   */
  stored: Promise<boolean>;
}

/**
 * Adds messages of the user to a chat, whether or not that chat is open. They are stored in the
 * database and uploaded in the background.
 *
 * This function is synchronous, so that a crash cannot separate the messages from the pending reply.
 * When it returns, the device has recorded both.
 */
export function sendUserMessagesToChat(
  chatId: string,
  contents: string[],
  { type, owesReply = true }: SendUserMessagesOptions = {},
): MessagesBeingStored {
  const contact = getContacts().find(({ id }) => id === chatId);
  const chat = getOrCreateChatController(chatId);
  const messages = createAndShowUserMessages(chat, contents, {
    syncStatus: 'pending',
    lastMessageTime: contact?.lastMessageTime,
    isBlocked: contact?.blocked,
  });
  const stored = storeAndUploadMessages(chat, messages);
  if (owesReply) recordPendingReply(chatId, messages);
  // Update the preview in the chat list immediately. An open chat updates it only after a short
  // delay, and the page may reload before that.
  updateRole(chatId, getLastMessageInfo(messages, { contact }).lastMsg ?? {});
  if (type) messages.forEach((message) => trackSendMessage(message, type, contact));
  return { messages, stored };
}

/**
 * Stores the messages, and then starts to upload them. Does not wait for the upload. Resolves to
 * false if the database has not stored the messages, or if the user has signed out.
 */
async function storeAndUploadMessages(
  chat: ChatController,
  messages: LocalMessage[],
): Promise<boolean> {
  const clearSignal = getChatSignal(chat.chatId);
  const result = await storeMessages(chat, messages);
  if (chat.session.aborted) return false;
  const isStored = result === 'stored';
  // If the user has cleared the chat in the meantime, the new messages are deleted as well, so do
  // not show or upload them.
  const wasCleared = clearSignal.aborted;
  if (!wasCleared) showSentMessages(chat.latest, messages);
  if (!wasCleared && isStored) void uploadSentMessages(chat, messages);
  return isStored;
}

/**
 * Adds the new messages to the chat's list if they are missing there. This happens if the chat was
 * opened while the messages were being stored.
 */
function showSentMessages(chat: ChatController, messages: LocalMessage[]): void {
  const { messages: shown, hasNewer } = chat.getView();
  if (!chat.isOnScreen() || hasNewer) return;
  const shownIds = new Set(shown.map(({ id }) => id));
  const missing = messages.filter(({ id }) => !shownIds.has(id));
  if (missing.length > 0) showMessages(chat, missing);
}

/**
 * Uploads the messages, in several requests if there are too many for one. Stops when a request
 * uploads nothing, to avoid an endless loop.
 */
async function uploadSentMessages(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  const [firstMessage] = messages;
  if (firstMessage && messages.length === 1) {
    // Upload a single message with `uploadMessage`, which shows the message as waiting if the
    // server does not respond. `syncMultipleMessages` does not do this.
    await uploadMessage(chat, firstMessage);
    return;
  }
  let unsentCount = messages.length;
  let hasProgress = true;
  while (unsentCount > 0 && hasProgress) {
    // Each call skips the messages that are already uploaded, and counts them as successful.
    const { failedCount } = await syncMultipleMessages(chat, messages);
    hasProgress = failedCount < unsentCount;
    unsentCount = failedCount;
  }
}
