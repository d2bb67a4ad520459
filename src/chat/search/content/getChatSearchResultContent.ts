import {
  applyKindHandler,
  parseMessageContent,
  type Contact,
  type KindHandlers,
  type LocalMessage,
} from '@/model';
import { generateLastMessageInfo, generateStickerLastMessage } from '@/roles/unread';
import { toPlainText } from '@/ui/rich-text/parseRichText';
import { readContentFields, type ContentFields } from './contentFields';

/** The content of a message that a search result shows. */
export interface ChatSearchResultContent {
  kind: 'text' | 'image' | 'sticker' | 'voice';
  /** The text in which the query is searched and highlighted. */
  text: string;
  /** The URI of a local file, or a full URL. */
  uri?: string;
  /** The storage key of the uploaded image or recording. */
  qiniuKey?: string;
  stickerId?: string;
  name?: string;
  image?: string;
  /** The duration in seconds. */
  duration?: number;
}

type ResultFields = Partial<ChatSearchResultContent>;

/**
 * Used for message types without text. Their search results show the same preview as the chat list.
 */
const returnNoText = (): ResultFields => ({});

const RESULT_READERS: KindHandlers<ResultFields> = {
  text: ({ content }) => ({ text: content && toPlainText(content) }),
  sticker: ({ id, name, image }) => ({
    kind: 'sticker',
    text: generateStickerLastMessage({ name }),
    stickerId: id,
    name,
    image,
  }),
  user_image: ({ completion, qiniuUrl, imageUri }) => ({
    kind: 'image',
    text: completion,
    ...(qiniuUrl ? { qiniuKey: qiniuUrl } : { uri: imageUri }),
  }),
  // For recordings from the user, prefer the uploaded file, because the local file may be missing.
  // For voice messages from roles, prefer the local file, because the device has generated it.
  user_voice: ({ completion, qiniuUrl, url, duration }) => ({
    kind: 'voice',
    text: completion,
    ...(qiniuUrl ? { qiniuKey: qiniuUrl } : { uri: url }),
    duration,
  }),
  voice_message: ({ content, url, remoteUrl, duration }) => ({
    kind: 'voice',
    text: content,
    ...(url ? { uri: url } : { qiniuKey: remoteUrl }),
    duration,
  }),
  gift: ({ name, message }) => ({ text: [name, message].filter(Boolean).join(' ') }),
  transfer: ({ note }) => ({ text: note }),
  red_packet: returnNoText,
  tap: returnNoText,
  pat_user: returnNoText,
  recalled_message: returnNoText,
  call_record: returnNoText,
  group_hint: returnNoText,
};

/** Reads message types that only earlier app versions have created. */
function readLegacyType({ type, getText }: ContentFields): ResultFields {
  if (type === 'format_error') return { text: getText('content') };
  if (type === 'change_status') return { text: getText('status_content') };
  return type === 'ai_image' ? { kind: 'image', text: getText('description') } : {};
}

export function getChatSearchResultContent(
  message: LocalMessage,
  currentUserId: string,
  contact?: Contact,
): ChatSearchResultContent {
  const fields =
    applyKindHandler(RESULT_READERS, parseMessageContent(message.content)) ??
    readLegacyType(readContentFields(message));
  const ownText = typeof fields.text === 'string' ? fields.text.trim() : '';
  const text =
    ownText || generateLastMessageInfo(message, currentUserId, contact).lastMessage.trim();
  return { kind: 'text', ...fields, text };
}

export interface GroupChatSearchSender {
  id?: string;
  name?: string;
  avatar?: string | number;
}

/**
 * Returns the sender of a group message. The name and the avatar are those that the sender had at
 * the time of the message.
 */
export function getGroupChatSearchSender(message: LocalMessage): GroupChatSearchSender {
  const { getText, getNumber } = readContentFields(message);
  return {
    id: getText('groupSenderId') || undefined,
    name: getText('groupSenderName') || undefined,
    avatar: getText('groupSenderAvatar') || getNumber('groupSenderAvatar'),
  };
}
