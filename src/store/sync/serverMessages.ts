import { i18n } from '@/core/i18n';
import { readContent, type LocalMessage, type QuotedMessage } from '@/model';
import { getSenderFields, getTargetFields } from '../chats/getSender';
import { buildQuotedMessage } from '../quotes/buildQuotedMessage';
import type { ServerMessage } from './backendMessage';
import { isSentCopy, isUnsent, isUntoldRecall, isVoiceToBe, withDeviceFields } from './deviceCopy';
import { toDeviceVoice } from './userVoice';

/**
 * The device's form of a page of server messages, in the page's order. The server keeps only the
 * id of a quoted message, so quotes are built again, from the page and the local messages.
 */
export function normalizeServerMessages(
  chatId: string,
  serverMessages: ServerMessage[],
  localMessages: LocalMessage[] = [],
): LocalMessage[] {
  const copies = new Map(localMessages.map((message) => [message.id, message]));
  const page = serverMessages.map((message) =>
    normalize(chatId, message, copies.get(message.clientMessageId)),
  );
  const known = new Map([...localMessages, ...page].map((message) => [message.id, message]));

  const quote = (id: string): QuotedMessage | null => {
    const message = known.get(id);
    return message ? buildQuotedMessage({ chatId, message }) : null;
  };

  return page.map((message, i) => {
    const { quotedClientMessageId: quotedId, content: sent } = serverMessages[i]!;
    if (!quotedId || 'quotedMessage' in sent || message.syncStatus !== 'synced') return message;
    const content = readContent(message.content);
    const own = copies.get(message.id);
    const ownQuote = content.quotedMessage ?? (own && readContent(own.content).quotedMessage);
    const quotedMessage = quote(quotedId) ?? ownQuote ?? missingQuote(quotedId);
    return { ...message, content: JSON.stringify({ ...content, quotedMessage }) };
  });
}

function normalize(
  chatId: string,
  server: ServerMessage,
  copy: LocalMessage | undefined,
): LocalMessage {
  const flags = {
    serverMessageId: server.messageId,
    isPeeked: server.isPeeked === true,
    isRecalled: server.isRecalled === true,
  };
  const isAhead = copy && (isUnsent(copy) || (isUntoldRecall(copy) && !flags.isRecalled));
  if (isAhead) return { ...copy, ...flags };

  const isRole = server.senderType === 'BOT';
  const content = isRole
    ? { ...server.content, ...getSenderFields(chatId, server.senderId) }
    : { ...(toDeviceVoice(server.content) as object), ...getTarget(chatId, server.content) };
  return {
    id: server.clientMessageId,
    role: isRole ? 'assistant' : 'user',
    // What has no form of its own on the server comes back as a text, and words as they were typed.
    content:
      copy && (isSentCopy(server.content, copy) || isVoiceToBe(server.content, copy))
        ? copy.content
        : JSON.stringify(withDeviceFields(content, copy)),
    createdAt: server.clientMessageTs,
    syncStatus: 'synced',
    syncedAt: Date.now(),
    blockedWhenSent: server.blockedWhenSent,
    ...flags,
  };
}

const getTarget = (chatId: string, content: ServerMessage['content']) =>
  content.type === 'tap' ? getTargetFields(chatId, content.target) : {};

/** Stands in for a quote until its message turns up. */
const missingQuote = (id: string): QuotedMessage => ({
  id,
  role: 'user',
  type: 'text',
  senderName: i18n.t('引用消息'),
  senderId: '',
  previewText: i18n.t('[消息]'),
  contentUnavailable: true,
});

/** Those of the messages whose missing quote is among the candidates, with the quote built. */
export function repairBrokenMessages(
  chatId: string,
  messages: LocalMessage[],
  candidates: LocalMessage[],
): LocalMessage[] {
  const known = new Map(candidates.map((message) => [message.id, message]));
  return messages.flatMap((broken) => {
    const { quotedMessage: old, ...content } = readContent(broken.content);
    const message = old?.contentUnavailable === true ? known.get(old.id) : undefined;
    if (!message) return [];
    const quotedMessage = buildQuotedMessage({ chatId, message });
    return [{ ...broken, content: JSON.stringify({ ...content, quotedMessage }) }];
  });
}
