import type { TFunction } from 'i18next';
import type { ChatGroup } from '@/model';
import { addSpaceBeforeNudgeSuffix } from '@/roles/unread/nudgeSuffix';

const USER_NUDGED_SOMEBODY_PATTERN = /^我拍了拍"(.*?)"(.*)$/s;
const USER_SENT_STICKER_PATTERN = /^我发送了一个表情包(.*)$/s;

/** Translates group previews that earlier app versions stored as Chinese texts. */
function formatLegacyGroupLastMessage(text: string | undefined, t: TFunction): string {
  if (!text) return t('暂无消息');
  if (text === '[贴纸]') return t('[贴纸]');
  const [, name, suffix] = USER_NUDGED_SOMEBODY_PATTERN.exec(text) ?? [];
  if (name !== undefined) {
    return t('我拍了拍"{{name}}"{{suffix}}', { name, suffix: addSpaceBeforeNudgeSuffix(suffix) });
  }
  const sticker = USER_SENT_STICKER_PATTERN.exec(text)?.[1]?.trim();
  if (sticker === undefined) return text;
  return sticker ? t('[表情] {{name}}', { name: sticker }) : t('[表情]');
}

/** Returns the last message of a group, as the list of chats shows it. */
export function formatGroupPreview(
  { lastMessage, lastMessageI18n }: ChatGroup,
  t: TFunction,
): string {
  if (!lastMessageI18n) return formatLegacyGroupLastMessage(lastMessage, t);
  const { key, params } = lastMessageI18n;
  return t(key, { ...params, suffix: addSpaceBeforeNudgeSuffix(params?.suffix) });
}
