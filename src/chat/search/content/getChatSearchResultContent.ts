import { applyKind, readContent, type Contact, type ForEachKind, type LocalMessage } from '@/model';
import { generateLastMessageInfo, generateStickerLastMessage } from '@/roles/unread';
import { toPlainText } from '@/ui/rich-text/parseRichText';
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

type Shown = Partial<ChatSearchResultContent>;

/** What has no words of its own shows those of the chat list. */
const showPreview = (): Shown => ({});

const SHOWN: ForEachKind<Shown> = {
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
  // A recording of the user may have left the device; what a role says was made on it.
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
  red_packet: showPreview,
  tap: showPreview,
  pat_user: showPreview,
  recalled_message: showPreview,
  call_record: showPreview,
  group_hint: showPreview,
};

/** Kinds that are written no more, and are still in old chats. */
function showOldKind({ type, text }: ActionRecord): Shown {
  if (type === 'format_error') return { text: text('content') };
  if (type === 'change_status') return { text: text('status_content') };
  return type === 'ai_image' ? { kind: 'image', text: text('description') } : {};
}

export function getChatSearchResultContent(
  message: LocalMessage,
  currentUserId: string,
  contact?: Contact,
): ChatSearchResultContent {
  const shown =
    applyKind(SHOWN, readContent(message.content)) ?? showOldKind(readActionRecord(message));
  const own = typeof shown.text === 'string' ? shown.text.trim() : '';
  const text = own || generateLastMessageInfo(message, currentUserId, contact).lastMessage.trim();
  return { kind: 'text', ...shown, text };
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
