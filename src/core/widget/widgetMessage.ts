import type { LastMessageInfo } from '@/model';
import { prepareAvatarForWidget, WIDGET_IMAGES } from './widgetAvatar';

/** A chat with its newest message, for the widget. */
export interface HomeScreenWidgetChat extends LastMessageInfo {
  id: string;
  name: string;
  avatar?: string | number;
}

/** What the widget's native code reads. */
export interface WidgetMessageData extends HomeScreenWidgetChat {
  avatar: string;
}

/**
 * The widget shows this name and avatar if the chat has no messages. Do not change the name,
 * because the widget may use it to recognise an empty chat.
 */
const EMPTY_CHAT_PLACEHOLDER = { name: 'tascal', avatar: WIDGET_IMAGES.defaultAvatar };

/**
 * The texts that the widget shows for some types of messages, always in Chinese. For all other
 * types, the widget shows the text from the list of chats.
 */
const PREVIEWS_BY_MESSAGE_TYPE: Record<string, string> = {
  voice_message: '[對方發送了一條語音]',
  text_empty: '[暫無消息]',
  sticker: '[對方發送了一張貼紙]',
  user_image: '[對方發送了一張圖片]',
  tap: '[對方拍了拍你]',
};

function getMessagePreview(type: string | undefined, message: string | undefined): string {
  if (type === 'transfer') return `[轉帳]${message ?? ''}`;
  return PREVIEWS_BY_MESSAGE_TYPE[type ?? ''] ?? message ?? '';
}

/**
 * Builds the widget's data for a chat, and copies the role's avatar to where the widget can read
 * it. Resolves to null if the last message is the user's. Never rejects.
 */
export async function getMsgWidgetData(
  chat: HomeScreenWidgetChat,
): Promise<WidgetMessageData | null> {
  // Chats without messages also pass this check, because their `lastMessageRole` is "assistant".
  if (chat.lastMessageRole !== 'assistant') return null;
  const lastMessage = getMessagePreview(chat.lastMessageType, chat.lastMessage);
  const isEmptyChat = chat.lastMessageType === 'text_empty';
  if (isEmptyChat) return { ...chat, ...EMPTY_CHAT_PLACEHOLDER, lastMessage };
  return { ...chat, avatar: await prepareAvatarForWidget(chat.avatar), lastMessage };
}
