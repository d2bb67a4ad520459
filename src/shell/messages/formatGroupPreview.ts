import type { TFunction } from 'i18next';
import type { ChatGroup } from '@/model';

const NUDGE = /^我拍了拍"(.*?)"(.*)$/s;
const STICKER = /^我发送了一个表情包(.*)$/s;

/** Says in the user's language what a preview of plain text tells in Chinese. */
function formatLegacyGroupLastMessage(text: string | undefined, t: TFunction): string {
  if (!text) return t('暂无消息');
  if (text === '[贴纸]') return t('[贴纸]');
  const [, name, suffix] = NUDGE.exec(text) ?? [];
  if (name !== undefined) return t('我拍了拍"{{name}}"{{suffix}}', { name, suffix });
  const sticker = STICKER.exec(text)?.[1]?.trim();
  if (sticker === undefined) return text;
  return sticker ? t('[表情] {{name}}', { name: sticker }) : t('[表情]');
}

/** The last words of a group, as the list of chats shows them. */
export const formatGroupPreview = (
  { lastMessage, lastMessageI18n }: ChatGroup,
  t: TFunction,
): string =>
  lastMessageI18n
    ? t(lastMessageI18n.key, lastMessageI18n.params)
    : formatLegacyGroupLastMessage(lastMessage, t);
