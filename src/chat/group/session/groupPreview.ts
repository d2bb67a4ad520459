import { truncate } from '@/core/app';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { parseMessageContent, type ChatGroup, type LocalMessage } from '@/model';
import type { ChatController } from '../../session/ChatController';
import { readLocalMessagePage } from '../../session/reading/localPages';
import { updateGroup } from '../records/updateGroup';
import { getGroupMessageText } from './getGroupMessageText';

const MAX_PREVIEW_LENGTH = 30;

/**
 * The preview of a group in the list of chats: either a text or a translation key. When one of
 * these fields is set, `updateGroup` removes the other field.
 */
type GroupLastMessagePreview = Pick<ChatGroup, 'lastMessage'> | Pick<ChatGroup, 'lastMessageI18n'>;

/**
 * The preview of a group without messages. Does not change the group's time in the list, so the
 * group keeps its position.
 */
const EMPTY_PREVIEW: GroupLastMessagePreview = { lastMessage: '' };

/** Translation keys for messages whose content is not shown in the preview, by type. */
const PREVIEW_TEXTS_BY_MESSAGE_TYPE: Partial<Record<string, string>> = {
  sticker: '[表情]',
  user_image: '[图片]',
  user_voice: '[语音]',
};

function createGroupLastMessagePreview(content: string): GroupLastMessagePreview {
  const action = parseMessageContent(content);
  if (action.type === 'tap') {
    const name = action.groupTargetName?.trim() || i18n.t('对方');
    const key = '我拍了拍"{{name}}"{{suffix}}';
    return { lastMessageI18n: { key, params: { name, suffix: action.suffix ?? '' } } };
  }
  const text = getGroupMessageText(content);
  const key = PREVIEW_TEXTS_BY_MESSAGE_TYPE[action.type];
  return text && !key
    ? { lastMessage: truncate(text, MAX_PREVIEW_LENGTH) }
    : { lastMessageI18n: { key: key ?? '[消息]' } };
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

/** Updates the group's preview in the list of chats after a message was changed or deleted. */
export async function refreshLastGroupMessageInChatList(
  groupId: string,
  openChat: ChatController,
): Promise<void> {
  const chat = openChat.latest;
  const { messages, hasNewer } = chat.getView();
  if (hasNewer) return;
  const timeBeforeReading = getGroupById(groupId)?.lastMessageTime ?? 0;
  // A closed chat does not update `messages`, so read the newest messages from the device.
  const current = chat.isOnScreen() ? messages : await readLocalMessagePage(chat.chatId);
  if (chat.session.aborted) return;
  const last = current.findLast(({ id, role }) => role !== 'system' && !chat.deletedIds.has(id));
  updateGroup(groupId, ({ lastMessageTime = 0 }) => {
    // If a newer message arrived while this function was reading, the list already shows it, so
    // keep that preview.
    if (lastMessageTime > timeBeforeReading) return {};
    return last ? buildGroupFieldsFromLastMessage(last) : EMPTY_PREVIEW;
  });
}
