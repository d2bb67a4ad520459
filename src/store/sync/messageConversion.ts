import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import {
  callHandlerForMessageKind,
  isNeverUploadedMessageKind,
  parseMessageContent,
  serverMsgSchema,
  type LocalMessage,
  type MessageKindHandlers,
  type ParsedMessageContent,
  type ServerMessageContent,
} from '@/model';
import { findRoleAsSender, getMessageSender } from '../chats/getMessageSender';
import { getRoleRecalledSyncPayload } from './roleRecall';
import type { BackendMessage } from './serverTypes';
import { convertVoiceMessageForServer } from './userVoice';

/**
 * Whether a message can be uploaded now. Images and recordings that the user sends must wait until
 * their files are uploaded.
 */
export function canSyncMessage(message: LocalMessage): boolean {
  if (message.syncStatus === 'local') return false;
  const payload = tryParse(message.content);
  if (!payload) return true;
  const parsed = serverMsgSchema.safeParse(payload);
  if (!parsed.success) {
    return (
      message.role === 'user' &&
      !isNeverUploadedMessageKind(parseMessageContent(message.content).type)
    );
  }
  // A role's message can be uploaded before its audio exists. The upload then contains only the
  // text, and the audio follows later as an edit.
  if (message.role !== 'user') return true;
  const content = parsed.data;
  if (content.type === 'voice_message') return Boolean(content.remoteUrl);
  return content.type !== 'user_image' || Boolean(content.qiniuUrl);
}

/**
 * Converts a message to the server's format. Throws if the sender has no id on the server, or if
 * the server does not support the content of a role's message.
 */
export function convertToBackendMessage(chatId: string, message: LocalMessage): BackendMessage {
  const senderId = getMessageSender(chatId, message)?.serverId;
  if (!senderId) throw new Error('Sender ID is required');
  return {
    senderId,
    senderType: message.role === 'assistant' ? 'BOT' : 'USER',
    clientMessageId: message.id,
    clientMessageTs: message.createdAt,
    blockedWhenSent: message.blockedWhenSent,
    content: toServerContent(message),
    quotedClientMessageId: getQuotedId(getContentToUpload(message)),
  };
}

/** Converts the content of a message for its upload. Throws if the server does not support it. */
export function toServerContent(message: LocalMessage): ServerMessageContent {
  const payload = getContentToUpload(message);
  const content =
    message.role === 'assistant'
      ? convertRoleMessageForServer(payload)
      : convertUserMessageForServer(payload, message.content);
  const converted = callHandlerForMessageKind(
    CONTENT_CONVERTERS_FOR_SERVER,
    // The cast is safe, because the converters read only fields that the server's format also has.
    content as ParsedMessageContent,
    message.content,
  );
  return converted ?? content;
}

/**
 * Returns the parsed content of a message. If a role has recalled the message, returns the content
 * from before the recall.
 */
function getContentToUpload(message: LocalMessage): unknown {
  const recalledPayload = message.role === 'assistant' && getRoleRecalledSyncPayload(message);
  return recalledPayload || tryParse(message.content);
}

export const batchConvertToBackendMessages = (
  chatId: string,
  messages: LocalMessage[],
): BackendMessage[] => messages.map((message) => convertToBackendMessage(chatId, message));

function convertRoleMessageForServer(payload: unknown): ServerMessageContent {
  const parsed = serverMsgSchema.safeParse(payload);
  if (!parsed.success) throw new Error('Content is not a valid serverMsgSchemaType');
  return parsed.data;
}

/**
 * Converts the content of a user's message. Plain text, and content that the server does not
 * support, become a text message.
 */
function convertUserMessageForServer(payload: unknown, storedText: string): ServerMessageContent {
  const parsed = serverMsgSchema.safeParse(convertVoiceMessageForServer(payload));
  return parsed.success ? parsed.data : { type: 'text', content: storedText };
}

const skipConversion = () => undefined;

const isWebAddress = (url: string | undefined): boolean => /^https?:/i.test(url ?? '');

/**
 * Functions that convert the content of each type for the server. They replace the ids and paths of
 * this device with those of the server.
 */
const CONTENT_CONVERTERS_FOR_SERVER: MessageKindHandlers<
  ServerMessageContent | undefined,
  [stored: string]
> = {
  sticker: (sticker) => ({ ...sticker, packId: sticker.categoryId || 'default' }),
  tap: (tap, stored) => ({
    ...tap,
    target:
      findRoleAsSender(parseMessageContent(stored).groupTargetId)?.serverId ||
      getUserId() ||
      'default',
  }),
  user_image: ({ auditPending: _, ...image }) => ({ ...image, imageUri: image.qiniuUrl }),
  // Leave out the local file and the id of the job that creates the audio, because other devices
  // have neither.
  voice_message: ({ url, jobId: _, ...voice }) => (isWebAddress(url) ? { ...voice, url } : voice),
  text: skipConversion,
  transfer: skipConversion,
  red_packet: skipConversion,
  gift: skipConversion,
  call_record: skipConversion,
  recalled_message: skipConversion,
  // The type requires these entries, but they are never called, because the server's format has no
  // content of these kinds.
  user_voice: skipConversion,
  pat_user: skipConversion,
  group_hint: skipConversion,
};

function getQuotedId(payload: unknown): string | undefined {
  const id = (payload as { quotedMessage?: { id?: unknown } | null } | null)?.quotedMessage?.id;
  return typeof id === 'string' && id ? id : undefined;
}
