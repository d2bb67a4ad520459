import type { Contact, LocalMessage } from '@/model';
import { generateLastMessageInfo, generateStickerLastMessage } from '@/roles/unread';
import { readActionRecord, type ActionRecord } from './actionRecord';

/** What a message shows as a result. */
export interface ChatSearchResultContent {
  kind: 'text' | 'image' | 'sticker' | 'voice';
  /** The words that are searched and marked. */
  text: string;
  /** A file of the device or a full address. */
  uri?: string;
  /** Where the storage keeps the picture or the sound. */
  qiniuKey?: string;
  stickerId?: string;
  name?: string;
  image?: string;
  /** Seconds. */
  duration?: number;
}

const TEXTS: Partial<Record<string, (record: ActionRecord) => string>> = {
  text: ({ text }) => text('content'),
  voice_message: ({ text }) => text('content'),
  format_error: ({ text }) => text('content'),
  user_voice: ({ text }) => text('completion'),
  user_image: ({ text }) => text('completion'),
  gift: ({ text }) => [text('name'), text('message')].filter(Boolean).join(' '),
  sticker: ({ text }) => generateStickerLastMessage({ name: text('name') }),
  transfer: ({ text }) => text('note'),
  change_status: ({ text }) => text('status_content'),
  ai_image: ({ text }) => text('description'),
};

type Media = Omit<ChatSearchResultContent, 'text'>;

const MEDIA: Partial<Record<string, (record: ActionRecord) => Media>> = {
  user_image: ({ text }) => ({
    kind: 'image',
    ...(text('qiniuUrl') ? { qiniuKey: text('qiniuUrl') } : { uri: text('imageUri') }),
  }),
  ai_image: () => ({ kind: 'image' }),
  sticker: ({ text }) => ({
    kind: 'sticker',
    stickerId: text('id') || undefined,
    name: text('name') || undefined,
    image: text('image') || undefined,
  }),
  // A recording of the user may have left the device; what a role says was made on it.
  user_voice: ({ text, number }) => ({
    kind: 'voice',
    ...(text('qiniuUrl') ? { qiniuKey: text('qiniuUrl') } : { uri: text('url') }),
    duration: number('duration'),
  }),
  voice_message: ({ text, number }) => ({
    kind: 'voice',
    ...(text('url') ? { uri: text('url') } : { qiniuKey: text('remoteUrl') }),
    duration: number('duration'),
  }),
};

const pick = <Value>(table: Partial<Record<string, Value>>, type: string): Value | undefined =>
  Object.hasOwn(table, type) ? table[type] : undefined;

export function getChatSearchResultContent(
  message: LocalMessage,
  currentUserId: string,
  contact?: Contact,
): ChatSearchResultContent {
  const record = readActionRecord(message);
  const media = pick(MEDIA, record.type)?.(record) ?? { kind: 'text' };
  const text =
    pick(TEXTS, record.type)?.(record).trim() ||
    generateLastMessageInfo(message, currentUserId, contact).lastMessage.trim();
  return { ...media, text };
}

export interface GroupChatSearchSender {
  id?: string;
  name?: string;
  avatar?: string | number;
}

/** Who said it in a group, as they were called and looked then. */
export function getGroupChatSearchSender(message: LocalMessage): GroupChatSearchSender {
  const { text, number } = readActionRecord(message);
  return {
    id: text('groupSenderId') || undefined,
    name: text('groupSenderName') || undefined,
    avatar: text('groupSenderAvatar') || number('groupSenderAvatar'),
  };
}
