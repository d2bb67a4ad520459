import { i18n } from '@/core/i18n';
import {
  kindsThat,
  readContent,
  type LastMessageInfo,
  type LocalMessage,
  type StoredAction,
} from '@/model';
import {
  isTakenBack,
  previewRecall,
  previewRoleMessage,
  previewUserMessage,
  type PreviewContext,
} from './messagePreview';

/** What a role says; its stickers and changes of status are no news for the list. */
const COUNTED_ROLE_ACTIONS = kindsThat('isNewsOfRole');

const UNREADABLE = 'ai 消息解析错误';

/** Roles speak in actions, so that bare words are what was left of a broken reply. */
const isBroken = ({ role, content }: LocalMessage, action: StoredAction): boolean =>
  role === 'assistant' && action.type === 'text' && action.content === content;

function generatePreview(
  message: LocalMessage,
  action: StoredAction,
  context: PreviewContext,
): string {
  if (isTakenBack(message, action)) return previewRecall(message, context);
  if (message.role === 'user') return previewUserMessage(message.content, action, context);
  return message.role === 'assistant' && !isBroken(message, action)
    ? previewRoleMessage(action, context)
    : '';
}

/** The list preview of a message, or of a chat without any. */
export function generateLastMessageInfo(
  message?: LocalMessage | null,
  currentUserId?: string,
  contact?: PreviewContext['contact'],
): LastMessageInfo {
  if (!message) {
    return {
      lastMessage: i18n.t('暂无消息'),
      lastMessageRole: 'assistant',
      lastMessageType: 'text_empty',
    };
  }
  const action = readContent(message.content);
  return {
    lastMessage: generatePreview(message, action, { currentUserId, contact }) || UNREADABLE,
    lastMessageRole: message.role,
    lastMessageTime: message.createdAt,
    lastMessageType: isTakenBack(message, action) ? 'recalled_message' : action.type,
  };
}

function isCountedOfRole(message: LocalMessage): boolean {
  if (message.role !== 'assistant') return false;
  const action = readContent(message.content);
  return COUNTED_ROLE_ACTIONS.has(action.type) && !isBroken(message, action);
}

export interface LastMessageOptions extends PreviewContext {
  /** Whose last message is wanted: anybody's, the role's, or each of the two. */
  mode?: 'any' | 'assistant' | 'both';
}

/** The previews for the chat list, from messages in their order of time. */
export function getLastMessageInfo(
  messages: readonly LocalMessage[],
  { mode = 'any', currentUserId, contact }: LastMessageOptions = {},
): { lastMsg?: LastMessageInfo; lastAssistantMsg?: LastMessageInfo } {
  const toInfo = (message?: LocalMessage) =>
    generateLastMessageInfo(message, currentUserId, contact);
  const lastOfRole = mode === 'any' ? undefined : messages.findLast(isCountedOfRole);
  return {
    ...(mode !== 'assistant' && {
      lastMsg: toInfo(
        messages.findLast((message) => message.role === 'user' || isCountedOfRole(message)),
      ),
    }),
    ...(mode !== 'any' && { lastAssistantMsg: toInfo(lastOfRole) }),
  };
}
