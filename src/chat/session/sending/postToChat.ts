import type { MessageType } from '@/ai';
import { getChatSignal } from '@/core/events';
import { changeRole, getContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { getLastMessageInfo } from '@/roles/unread';
import { getChat, type OpenChat } from '../OpenChat';
import { showMessages } from '../reading/showMessages';
import { oweReply } from '../replies/dueReplies';
import { showOwnMessages } from './showOwnMessages';
import { storeMessages } from './storeMessages';
import { trackSendMessage } from './trackSendMessage';
import { syncMultipleMessages, uploadMessage } from './uploads';

interface PostOptions {
  /** What analytics hears of. */
  type?: MessageType;
  /** Whether the role is to answer. An open chat sees to it, or a closed one when it opens. */
  owesReply?: boolean;
}

interface Posted {
  messages: LocalMessage[];
  /** Whether the message database has them all. */
  stored: Promise<boolean>;
}

/**
 * Puts finished messages of the user into a chat, whether or not a screen shows it. When this
 * returns, neither a crash nor a closed app loses them; they are stored and uploaded after that.
 */
export function postToChat(
  chatId: string,
  contents: string[],
  { type, owesReply = true }: PostOptions = {},
): Posted {
  const contact = getContacts().find(({ id }) => id === chatId);
  const chat = getChat(chatId);
  const messages = showOwnMessages(chat, contents, { contact, syncStatus: 'pending' });
  const stored = store(chat, messages);
  if (owesReply) oweReply(chatId, messages);
  // An open chat writes its preview a moment later, which a reload in a call above it does not grant.
  changeRole(chatId, getLastMessageInfo(messages, { contact }).lastMsg ?? {});
  if (type) messages.forEach((message) => trackSendMessage(message, type, contact));
  return { messages, stored };
}

async function store(chat: OpenChat, messages: LocalMessage[]): Promise<boolean> {
  const signal = getChatSignal(chat.chatId);
  const isStored = await storeMessages(chat, messages);
  if (chat.session.aborted) return false;
  if (!signal.aborted) {
    showWhereMissing(chat.latest, messages);
    if (isStored) void upload(chat, messages);
  }
  return isStored;
}

/** A chat that was opened meanwhile may have read the store before they were there. */
function showWhereMissing(chat: OpenChat, messages: LocalMessage[]): void {
  const { messages: shown, hasNewer } = chat.getView();
  if (!chat.isOnScreen() || hasNewer) return;
  const shownIds = new Set(shown.map(({ id }) => id));
  const missing = messages.filter(({ id }) => !shownIds.has(id));
  if (missing.length > 0) showMessages(chat, missing);
}

/** One request takes a part of a full cart, and the next one follows while they get through. */
async function upload(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  if (messages.length === 1) {
    await uploadMessage(chat, messages[0]!);
    return;
  }
  let before = -1;
  let count = 0;
  while (count > before && count < messages.length) {
    before = count;
    count = (await syncMultipleMessages(chat, messages)).successCount;
  }
}
