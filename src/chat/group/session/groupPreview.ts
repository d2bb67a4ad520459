import { truncate } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { parseMessageContent, type ChatGroup, type LocalMessage } from '@/model';
import type { ChatController } from '../../session/ChatController';
import { readNewestMessages } from '../../session/reading/localPages';
import { updateGroup } from '../records/updateGroup';
import { getGroupMessageText } from './getGroupMessageText';

const MAX_PREVIEW_LENGTH = 30;

/**
 * The preview of a group in the list of chats: either a text or a translation key. When one of
 * these fields is set, `updateGroup` removes the other field.
 */
type GroupLastMessagePreview = Pick<ChatGroup, 'lastMessage'> | Pick<ChatGroup, 'lastMessageI18n'>;

function createGroupLastMessagePreview(content: string): GroupLastMessagePreview {
  const action = parseMessageContent(content);
  switch (action.type) {
    case 'sticker':
      return { lastMessageI18n: { key: '[表情]' } };
    case 'user_image':
      return { lastMessageI18n: { key: '[图片]' } };
    case 'user_voice':
      return { lastMessageI18n: { key: '[语音]' } };
    case 'tap': {
      // All members have names, so the default is only for damaged messages.
      const name = action.groupTargetName?.trim() || i18n.t('对方');
      const key = '我拍了拍"{{name}}"{{suffix}}';
      return { lastMessageI18n: { key, params: { name, suffix: action.suffix ?? '' } } };
    }
    default: {
      const text = getGroupMessageText(content);
      if (!text) return { lastMessageI18n: { key: '[消息]' } };
      return { lastMessage: truncate(text, MAX_PREVIEW_LENGTH) };
    }
  }
}

const buildGroupFieldsFromLastMessage = ({
  role,
  content,
  createdAt,
}: LocalMessage): Partial<ChatGroup> => ({
  ...createGroupLastMessagePreview(content),
  lastMessageTime: createdAt,
  lastMessageRole: role,
});

/**
 * Shows a message as the group's preview in the list of chats, unless the list already shows a
 * newer message.
 */
export const showAsLastGroupMessageInChatList = (groupId: string, message: LocalMessage): void =>
  updateGroup(groupId, ({ lastMessageTime = 0 }) =>
    message.createdAt < lastMessageTime
      ? {}
      : { ...buildGroupFieldsFromLastMessage(message), updatedAt: message.createdAt },
  );

/**
 * Updates the group's preview in the list of chats after a message was changed or deleted. Never
 * rejects: if the newest message cannot be read, the old preview stays.
 */
export async function refreshLastGroupMessageInChatList(
  groupId: string,
  openChat: ChatController,
): Promise<void> {
  const chat = openChat.topmost;
  const timeBeforeReading = getGroupById(groupId)?.lastMessageTime ?? 0;
  try {
    const last = await findNewestMessage(chat);
    if (chat.session.aborted) return;
    updateGroup(groupId, ({ lastMessageTime = 0 }) => {
      const hasNewerPreview = lastMessageTime > timeBeforeReading;
      if (hasNewerPreview) return {};
      // A group without messages keeps its time, and so its position in the list.
      return last ? buildGroupFieldsFromLastMessage(last) : { lastMessage: '' };
    });
  } catch (error) {
    logger.warning('[group] refresh preview failed', error);
  }
}

/** Finds the newest message, except notices such as "You invited Mia". */
async function findNewestMessage(chat: ChatController): Promise<LocalMessage | undefined> {
  const canBePreview = ({ id, role }: LocalMessage) =>
    role !== 'system' && !chat.deletedIds.has(id);
  const { messages, hasNewer } = chat.getView();
  // A closed chat does not update its `messages`, and a chat that was opened at an old message does
  // not contain the newest ones.
  const isNewestShown = chat.isOnScreen() && !hasNewer;
  const newest = isNewestShown ? messages.findLast(canBePreview) : undefined;
  if (newest) return newest;
  const stored = await readNewestMessages(chat.chatId);
  return stored.findLast(canBePreview);
}
