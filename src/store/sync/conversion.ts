import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import {
  applyKind,
  readContent,
  serverMsgSchema,
  staysOnDevice,
  type ForEachKind,
  type LocalMessage,
  type ServerMessageContent,
  type StoredAction,
} from '@/model';
import { findRole, getSender } from '../chats/getSender';
import type { BackendMessage } from './backendMessage';
import { getRoleRecalledSyncPayload } from './roleRecall';
import { toServerVoice } from './userVoice';

/** Whether a message may be uploaded now. A file goes first, and its message follows. */
export function canSyncMessage(message: LocalMessage): boolean {
  if (message.syncStatus === 'local') return false;
  const stored = tryParse(message.content);
  if (!stored) return true;
  const checked = serverMsgSchema.safeParse(stored);
  if (!checked.success) {
    return message.role === 'user' && !staysOnDevice(readContent(message.content).type);
  }
  // A role's words go ahead of their audio, which follows as an edit once it is made.
  if (message.role !== 'user') return true;
  const content = checked.data;
  if (content.type === 'voice_message') return Boolean(content.remoteUrl);
  return content.type !== 'user_image' || Boolean(content.qiniuUrl);
}

/** The server's form of a message; it throws when there is none. */
export function convertToBackendMessage(chatId: string, message: LocalMessage): BackendMessage {
  const senderId = getSender(chatId, message)?.serverId;
  if (!senderId) throw new Error('Sender ID is required');
  return {
    senderId,
    senderType: message.role === 'assistant' ? 'BOT' : 'USER',
    clientMessageId: message.id,
    clientMessageTs: message.createdAt,
    blockedWhenSent: message.blockedWhenSent,
    content: toServerContent(message),
    quotedClientMessageId: getQuotedId(getPayload(message)),
  };
}

/** What the message says, as the server takes it; it throws when there is no such form. */
export function toServerContent(message: LocalMessage): ServerMessageContent {
  const payload = getPayload(message);
  return forServer(
    message.role === 'assistant' ? toRoleContent(payload) : toUserContent(payload, message.content),
    message.content,
  );
}

const getPayload = (message: LocalMessage): unknown =>
  (message.role === 'assistant' && getRoleRecalledSyncPayload(message)) ||
  tryParse(message.content);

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

const asItIs = () => undefined;

const isWebAddress = (url: string | undefined): boolean => /^https?:/i.test(url ?? '');

/** Puts the server's names in place of the device's. */
const SERVER_NAMES: ForEachKind<ServerMessageContent | undefined, [stored: string]> = {
  sticker: (sticker) => ({ ...sticker, packId: sticker.categoryId || 'default' }),
  tap: (tap, stored) => ({
    ...tap,
    target: findRole(readContent(stored).groupTargetId)?.serverId || getUserId() || 'default',
  }),
  user_image: ({ auditPending: _, ...image }) => ({ ...image, imageUri: image.qiniuUrl }),
  // The file on this device is of no use to another one, nor is what it waits for.
  voice_message: ({ url, jobId: _, ...voice }) => (isWebAddress(url) ? { ...voice, url } : voice),
  text: asItIs,
  transfer: asItIs,
  red_packet: asItIs,
  gift: asItIs,
  call_record: asItIs,
  recalled_message: asItIs,
  // These have no form of their own there.
  user_voice: asItIs,
  pat_user: asItIs,
  group_hint: asItIs,
};

const forServer = (content: ServerMessageContent, stored: string): ServerMessageContent =>
  applyKind(SERVER_NAMES, content as StoredAction, stored) ?? content;

function getQuotedId(payload: unknown): string | undefined {
  const id = (payload as { quotedMessage?: { id?: unknown } | null } | null)?.quotedMessage?.id;
  return typeof id === 'string' && id ? id : undefined;
}
