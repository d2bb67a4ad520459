import { i18n } from '@/core/i18n';
import { parseMessageContent, type LocalMessage, type QuotedMessage } from '@/model';
import { getGroupMessageSenderFields, getNudgedRoleFields } from '../chats/getMessageSender';
import { buildQuotedMessage } from '../quotes/buildQuotedMessage';
import {
  addDeviceOnlyFields,
  hasSameContent,
  hasUnsentEdit,
  hasUnsentRecall,
  isTextConvertedToVoice,
} from './localMessage';
import type { FetchedBackendMessage } from './serverTypes';
import { convertVoiceMessageFromServer } from './userVoice';

/**
 * `localMessages` provides data that the server does not send: pass the device's copies of
 * `serverMessages`, and the messages that `serverMessages` quote.
 */
export function normalizeServerMessages(
  chatId: string,
  serverMessages: FetchedBackendMessage[],
  localMessages: LocalMessage[] = [],
): LocalMessage[] {
  const localById = new Map(localMessages.map((message) => [message.id, message]));
  const page = serverMessages.map((message) =>
    toLocalMessage(chatId, message, localById.get(message.clientMessageId)),
  );
  const quotableById = new Map([...localMessages, ...page].map((message) => [message.id, message]));

  return page.map((message, i) => {
    const { quotedClientMessageId: quotedId, content: serverContent } = serverMessages[i]!;
    const needsQuote =
      quotedId && !('quotedMessage' in serverContent) && message.syncStatus === 'synced';
    if (!needsQuote) return message;
    const content = parseMessageContent(message.content);
    const local = localById.get(message.id);
    const storedQuote =
      content.quotedMessage ?? (local && parseMessageContent(local.content).quotedMessage);
    const quoted = quotableById.get(quotedId);
    const quotedMessage = quoted
      ? buildQuotedMessage({ chatId, message: quoted })
      : (storedQuote ?? buildUnavailableQuote(quotedId));
    return { ...message, content: JSON.stringify({ ...content, quotedMessage }) };
  });
}

function toLocalMessage(
  chatId: string,
  server: FetchedBackendMessage,
  copy: LocalMessage | undefined,
): LocalMessage {
  const flags = {
    serverMessageId: server.messageId,
    isPeeked: server.isPeeked === true,
    isRecalled: server.isRecalled === true,
  };
  const isCopyNewer = copy && (hasUnsentEdit(copy) || (hasUnsentRecall(copy) && !flags.isRecalled));
  if (isCopyNewer) return { ...copy, ...flags };

  return {
    id: server.clientMessageId,
    role: server.senderType === 'BOT' ? 'assistant' : 'user',
    content: toLocalContent(chatId, server, copy),
    createdAt: server.clientMessageTs,
    syncStatus: 'synced',
    syncedAt: Date.now(),
    blockedWhenSent: server.blockedWhenSent,
    ...flags,
  };
}

function toLocalContent(
  chatId: string,
  { content, senderId, senderType }: FetchedBackendMessage,
  copy: LocalMessage | undefined,
): string {
  // If the message has not changed on the server, keep the content from this device. The server
  // stores some types of content only as text, so its content is less complete.
  const isUnchanged =
    copy && (hasSameContent(content, copy) || isTextConvertedToVoice(content, copy));
  if (isUnchanged) return copy.content;

  const isRole = senderType === 'BOT';
  const localContent = isRole
    ? { ...content, ...getGroupMessageSenderFields(chatId, senderId) }
    : {
        ...(convertVoiceMessageFromServer(content) as object),
        ...getNudgedRole(chatId, content),
      };
  return JSON.stringify(addDeviceOnlyFields(localContent, copy));
}

const getNudgedRole = (chatId: string, content: FetchedBackendMessage['content']) =>
  content.type === 'tap' ? getNudgedRoleFields(chatId, content.target) : {};

/** Returns a placeholder for a quote whose quoted message is not on this device yet. */
const buildUnavailableQuote = (id: string): QuotedMessage => ({
  id,
  role: 'user',
  type: 'text',
  senderName: i18n.t('引用消息'),
  senderId: '',
  previewText: i18n.t('[消息]'),
  contentUnavailable: true,
});

/**
 * Completes quotes whose quoted message was missing on this device, if `candidates` contains that
 * message now. Returns only the changed messages.
 */
export function repairBrokenMessages(
  chatId: string,
  messages: LocalMessage[],
  candidates: LocalMessage[],
): LocalMessage[] {
  const candidatesById = new Map(candidates.map((message) => [message.id, message]));
  return messages.flatMap((message) => {
    const { quotedMessage: oldQuote, ...content } = parseMessageContent(message.content);
    if (oldQuote?.contentUnavailable !== true) return [];
    const quoted = candidatesById.get(oldQuote.id);
    if (!quoted) return [];
    const quotedMessage = buildQuotedMessage({ chatId, message: quoted });
    return [{ ...message, content: JSON.stringify({ ...content, quotedMessage }) }];
  });
}
