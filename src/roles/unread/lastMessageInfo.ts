import { i18n } from '@/core/i18n';
import {
  getMessageKindsWith,
  parseMessageContent,
  type LastMessageInfo,
  type LocalMessage,
  type ParsedMessageContent,
} from '@/model';
import {
  getRecallPreview,
  getRoleMessagePreview,
  getUserMessagePreview,
  isRecalledMessage,
  type MessagePreviewContext,
} from './messagePreview';

/**
 * The kinds of a role's messages that the list of chats shows as the last message. Stickers and
 * status changes are not among them.
 */
const PREVIEWED_ROLE_MESSAGE_KINDS = getMessageKindsWith('isPreviewedFromRole');

const UNREADABLE_MESSAGE_PREVIEW = 'ai 消息解析错误';

/**
 * Whether a role's message is an AI reply that could not be parsed. Such a reply is stored as plain
 * text instead of JSON, so its parsed content equals its stored content.
 */
const isPlainTextReply = ({ role, content }: LocalMessage, action: ParsedMessageContent): boolean =>
  role === 'assistant' && action.type === 'text' && action.content === content;

function getPreviewText(
  message: LocalMessage,
  action: ParsedMessageContent,
  context: MessagePreviewContext,
): string {
  if (isRecalledMessage(message, action)) return getRecallPreview(message, context);
  if (message.role === 'user') return getUserMessagePreview(message.content, action, context);
  return message.role === 'assistant' && !isPlainTextReply(message, action)
    ? getRoleMessagePreview(action, context)
    : '';
}

/** Returns the preview of a message, or the text for an empty chat. */
export function generateLastMessageInfo(
  message?: LocalMessage | null,
  currentUserId?: string,
  contact?: MessagePreviewContext['contact'],
): LastMessageInfo {
  if (!message) {
    return {
      lastMessage: i18n.t('暂无消息'),
      lastMessageRole: 'assistant',
      lastMessageType: 'text_empty',
    };
  }
  const action = parseMessageContent(message.content);
  return {
    lastMessage:
      getPreviewText(message, action, { currentUserId, contact }) || UNREADABLE_MESSAGE_PREVIEW,
    lastMessageRole: message.role,
    lastMessageTime: message.createdAt,
    lastMessageType: isRecalledMessage(message, action) ? 'recalled_message' : action.type,
  };
}

function isRoleMessageShownInChatList(message: LocalMessage): boolean {
  if (message.role !== 'assistant') return false;
  const action = parseMessageContent(message.content);
  return PREVIEWED_ROLE_MESSAGE_KINDS.has(action.type) && !isPlainTextReply(message, action);
}

export interface LastMessagePreviewOptions extends MessagePreviewContext {
  /**
   * Which previews to return: `any` for the last message of the chat, `assistant` for the last
   * message of the role, or `both`.
   */
  mode?: 'any' | 'assistant' | 'both';
}

/**
 * Returns the previews of one chat for the list of chats. Depending on `mode`, these are the last
 * message of the chat, the last message of the role, or both. `messages` must be sorted by time.
 */
export function getLastMessageInfo(
  messages: readonly LocalMessage[],
  { mode = 'any', currentUserId, contact }: LastMessagePreviewOptions = {},
): { lastMsg?: LastMessageInfo; lastAssistantMsg?: LastMessageInfo } {
  const createInfo = (message?: LocalMessage) =>
    generateLastMessageInfo(message, currentUserId, contact);
  const previews: { lastMsg?: LastMessageInfo; lastAssistantMsg?: LastMessageInfo } = {};
  if (mode !== 'assistant') {
    const isCounted = (message: LocalMessage) =>
      message.role === 'user' || isRoleMessageShownInChatList(message);
    previews.lastMsg = createInfo(messages.findLast(isCounted));
  }
  if (mode !== 'any')
    previews.lastAssistantMsg = createInfo(messages.findLast(isRoleMessageShownInChatList));
  return previews;
}
