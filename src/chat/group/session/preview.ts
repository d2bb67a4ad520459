import { truncate } from '@/core/app';
import { i18n } from '@/core/i18n';
import { readContent, type ChatGroup, type LocalMessage } from '@/model';
import type { OpenChat } from '../../session/OpenChat';
import { readLocalPage } from '../../session/reading/localPages';
import { changeGroup } from '../records/changeGroup';
import { getSpokenText } from './spokenText';

const MAX_LENGTH = 30;

type Preview = Pick<ChatGroup, 'lastMessage'> | Pick<ChatGroup, 'lastMessageI18n'>;

const KEYS: Partial<Record<string, string>> = {
  sticker: '[表情]',
  user_image: '[图片]',
  user_voice: '[语音]',
};

function describe(content: string): Preview {
  const action = readContent(content);
  if (action.type === 'tap') {
    const name = action.groupTargetName?.trim() || i18n.t('对方');
    const key = '我拍了拍"{{name}}"{{suffix}}';
    return { lastMessageI18n: { key, params: { name, suffix: action.suffix ?? '' } } };
  }
  const text = getSpokenText(content);
  const key = KEYS[action.type];
  return text && !key
    ? { lastMessage: truncate(text, MAX_LENGTH) }
    : { lastMessageI18n: { key: key ?? '[消息]' } };
}

const toFields = ({ role, content, createdAt }: LocalMessage): Partial<ChatGroup> => ({
  ...describe(content),
  lastMessageTime: createdAt,
  lastMessageRole: role,
});

/** Has the list of chats show a message of the group, unless it shows a newer one. */
export const showInList = (groupId: string, message: LocalMessage): void =>
  changeGroup(groupId, ({ lastMessageTime = 0 }) =>
    message.createdAt < lastMessageTime
      ? {}
      : { ...toFields(message), updatedAt: message.createdAt },
  );

/** After a message was changed or deleted, the list of chats shows what the chat ends with now. */
export async function showEndInList(groupId: string, { latest: chat }: OpenChat): Promise<void> {
  const { messages, hasNewer } = chat.getView();
  if (hasNewer) return;
  // A closed chat does not hear of what is said since.
  const known = chat.isOnScreen() ? messages : await readLocalPage(chat.chatId);
  if (chat.session.aborted) return;
  const end = known.findLast(({ id, role }) => role !== 'system' && !chat.deletedIds.has(id));
  changeGroup(groupId, end ? toFields(end) : { lastMessage: '' });
}
