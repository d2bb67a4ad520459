import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { getServerIdByChatId } from '@/core/state';
import { serverMsgSchema, type LocalMessage, type ServerMessageContent } from '@/model';
import type { BackendMessage } from './backendMessage';
import { getRoleRecalledSyncPayload } from './roleRecall';
import { toServerVoice } from './userVoice';

/** Whether a message may be uploaded now. A file goes first, and its message follows. */
export function canSyncMessage(message: LocalMessage): boolean {
  if (message.syncStatus === 'local') return false;
  const stored = tryParse(message.content);
  if (!stored) return true;
  const checked = serverMsgSchema.safeParse(stored);
  if (!checked.success) return message.role === 'user';
  const content = checked.data;
  if (content.type === 'voice_message') return Boolean(content.remoteUrl);
  return content.type !== 'user_image' || message.role !== 'user' || Boolean(content.qiniuUrl);
}

/** As whom the server knows the writer of a message, once it does. */
export const getSenderId = (chatId: string, { role }: LocalMessage): string | undefined =>
  role === 'assistant' ? getServerIdByChatId(chatId) : getUserId();

/** The server's form of a message; it throws when there is none. */
export function convertToBackendMessage(chatId: string, message: LocalMessage): BackendMessage {
  const senderId = getSenderId(chatId, message);
  if (!senderId) throw new Error('Sender ID is required');
  const stored = tryParse(message.content);
  const isRole = message.role === 'assistant';
  const payload = (isRole && getRoleRecalledSyncPayload(message)) || stored;
  return {
    senderId,
    senderType: isRole ? 'BOT' : 'USER',
    clientMessageId: message.id,
    clientMessageTs: message.createdAt,
    blockedWhenSent: message.blockedWhenSent,
    content: forServer(isRole ? toRoleContent(payload) : toUserContent(payload, message.content)),
    quotedClientMessageId: getQuotedId(payload),
  };
}

export const batchConvertToBackendMessages = (
  chatId: string,
  messages: LocalMessage[],
): BackendMessage[] => messages.map((message) => convertToBackendMessage(chatId, message));

function toRoleContent(payload: unknown): ServerMessageContent {
  const checked = serverMsgSchema.safeParse(payload);
  if (!checked.success) throw new Error('Content is not a valid serverMsgSchemaType');
  return checked.data;
}

/** Whatever the server has no form for, the user's words among it, travels as text. */
function toUserContent(payload: unknown, storedText: string): ServerMessageContent {
  const checked = serverMsgSchema.safeParse(toServerVoice(payload));
  return checked.success ? checked.data : { type: 'text', content: storedText };
}

/** Puts the server's names in place of the device's. */
function forServer(content: ServerMessageContent): ServerMessageContent {
  switch (content.type) {
    case 'sticker':
      return { ...content, packId: content.categoryId || 'default' };
    case 'tap':
      return { ...content, target: getUserId() ?? 'default' };
    case 'user_image': {
      const { auditPending: _, ...image } = content;
      return { ...image, imageUri: image.qiniuUrl };
    }
    default:
      return content;
  }
}

function getQuotedId(payload: unknown): string | undefined {
  const id = (payload as { quotedMessage?: { id?: unknown } | null } | null)?.quotedMessage?.id;
  return typeof id === 'string' && id ? id : undefined;
}
