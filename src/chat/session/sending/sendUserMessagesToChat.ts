import type { MessageType } from '@/ai';
import { getChatSignal } from '@/core/events';
import { getContacts, updateRole } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles/unread';
import { getOrCreateChatController, type ChatController } from '../ChatController';
import { showNewMessages } from '../reading/showMessages';
import { recordPendingReply } from '../replies/pendingReplies';
import { createAndShowUserMessages } from './createAndShowUserMessages';
import { storeMessages, type StoreMessagesResult } from './storeMessages';
import { syncMultipleMessages } from './syncMultipleMessages';
import { trackSendMessage } from './trackSendMessage';
import { uploadMessage } from './uploadMessage';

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
   * Resolves to true if the database has stored all messages. Resolves to false if the offline
   * queue will store them later, or if the user has signed out.
   */
  stored: Promise<boolean>;
}

/**
 * Also works for closed chats. When this function returns, the device has recorded the messages and
 * the pending reply, so that a crash cannot lose one of them.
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
  // This call saves the messages in the offline queue before it returns. Only the write to the
  // database is asynchronous.
  const storing = storeMessages(chat, messages);
  if (owesReply) recordPendingReply(chatId, messages);
  // Update the preview in the chat list immediately. An open chat updates it only after a short
  // delay, and the page may reload before that.
  updateRole(chatId, getLastMessageInfo(messages, { contact }).lastMsg ?? {});
  if (type) messages.forEach((message) => trackSendMessage(message, type, contact));
  return { messages, stored: showAndUploadWhenStored(chat, messages, storing) };
}

async function showAndUploadWhenStored(
  chat: ChatController,
  messages: LocalMessage[],
  storing: Promise<StoreMessagesResult>,
): Promise<boolean> {
  const clearSignal = getChatSignal(chat.chatId);
  const result = await storing;
  if (chat.session.aborted) return false;
  const isStored = result === 'stored';
  // If the chat was cleared meanwhile, these messages are deleted, so do not show or upload them.
  if (clearSignal.aborted) return isStored;
  // If the chat was opened while the messages were being stored, its list may lack them.
  showNewMessages(chat, messages);
  if (isStored) void uploadMessages(chat, messages);
  return isStored;
}

/** Never rejects: messages that are not uploaded now are uploaded later. */
async function uploadMessages(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  const [firstMessage] = messages;
  if (firstMessage && messages.length === 1) {
    // Unlike `syncMultipleMessages`, `uploadMessage` shows the message as waiting if the server
    // does not respond.
    await uploadMessage(chat, firstMessage);
    return;
  }
  // Each call uploads one batch of the remaining messages. Stop when a call has not uploaded any
  // message.
  let uploadedCount = 0;
  while (uploadedCount < messages.length) {
    const { successCount } = await syncMultipleMessages(chat, messages);
    if (successCount === uploadedCount) return;
    uploadedCount = successCount;
  }
}
