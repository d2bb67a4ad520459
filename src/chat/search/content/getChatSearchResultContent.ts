import {
  callHandlerForMessageKind,
  parseMessageContent,
  type Contact,
  type LocalMessage,
  type MessageKindHandlers,
} from '@/model';
import { generateLastMessageInfo, generateStickerLastMessage } from '@/roles/unread';
import { toPlainText } from '@/ui/rich-text/parseRichText';
import { createMessageFieldGetters, type MessageFieldGetters } from './contentFields';

export interface MediaFileLocation {
  /** The URI of a local file, or a full URL. */
  uri?: string;
  /** The storage key of the uploaded file. */
  qiniuKey?: string;
}

type MediaContent =
  | { kind: 'text' }
  | ({ kind: 'image' } & MediaFileLocation)
  | ({ kind: 'voice'; /** In seconds. */ duration?: number } & MediaFileLocation)
  | { kind: 'sticker'; stickerId: string; name: string; image?: string };

/** The content of a message that a search result shows. */
export type ChatSearchResultContent = MediaContent & {
  /** The app looks for the search query in this text, and highlights the matches. */
  text: string;
};

/**
 * The content of a message in a search result. If `text` is missing, the result shows the same
 * preview as the chat list.
 */
type SearchResultFields = MediaContent & { text?: string };

const createEmptyTextResult = (): SearchResultFields => ({ kind: 'text' });

const SEARCH_RESULT_BUILDERS_BY_KIND: MessageKindHandlers<SearchResultFields> = {
  text: ({ content }) => ({ kind: 'text', text: content && toPlainText(content) }),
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
  // For the user's recordings, prefer the uploaded file, because the local file may be missing.
  user_voice: ({ completion, qiniuUrl, url, duration }) => ({
    kind: 'voice',
    text: completion,
    ...(qiniuUrl ? { qiniuKey: qiniuUrl } : { uri: url }),
    duration,
  }),
  // The app downloads the voice messages of roles to this device, so prefer the local file.
  voice_message: ({ content, url, remoteUrl, duration }) => ({
    kind: 'voice',
    text: content,
    ...(url ? { uri: url } : { qiniuKey: remoteUrl }),
    duration,
  }),
  gift: ({ name, message }) => ({ kind: 'text', text: [name, message].filter(Boolean).join(' ') }),
  transfer: ({ note }) => ({ kind: 'text', text: note }),
  red_packet: createEmptyTextResult,
  tap: createEmptyTextResult,
  pat_user: createEmptyTextResult,
  recalled_message: createEmptyTextResult,
  call_record: createEmptyTextResult,
  group_hint: createEmptyTextResult,
};

/** Reads message types that only earlier app versions have created. */
function createResultForOldMessageType({ type, getText }: MessageFieldGetters): SearchResultFields {
  if (type === 'format_error') return { kind: 'text', text: getText('content') };
  if (type === 'change_status') return { kind: 'text', text: getText('status_content') };
  if (type === 'ai_image') return { kind: 'image', text: getText('description') };
  return { kind: 'text' };
}

export function getChatSearchResultContent(
  message: LocalMessage,
  currentUserId: string,
  contact?: Contact,
): ChatSearchResultContent {
  const fields =
    callHandlerForMessageKind(
      SEARCH_RESULT_BUILDERS_BY_KIND,
      parseMessageContent(message.content),
    ) ?? createResultForOldMessageType(createMessageFieldGetters(message));
  const ownText = typeof fields.text === 'string' ? fields.text.trim() : '';
  const text =
    ownText || generateLastMessageInfo(message, currentUserId, contact).lastMessage.trim();
  return { ...fields, text };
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
  const { getText, getNumber } = createMessageFieldGetters(message);
  return {
    id: getText('groupSenderId') || undefined,
    name: getText('groupSenderName') || undefined,
    avatar: getText('groupSenderAvatar') || getNumber('groupSenderAvatar'),
  };
}
