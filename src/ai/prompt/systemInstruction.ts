import { formatTime } from '@/core/i18n/formatTime';
import type { Contact } from '@/model';
import { DEFAULT_REPLY_LANGUAGE_CODE, getReplyLanguageName } from './replyLanguage';

/**
 * Builds the last message of a request, which contains the local time and asks the role to reply.
 */
export function buildSystemInstruction(contact?: Pick<Contact, 'languageCode'>): string {
  const code = contact?.languageCode || DEFAULT_REPLY_LANGUAGE_CODE;
  const simplifiedChineseBan = code === 'zh-TW' ? '，严禁使用简体中文' : '';
  return `[系统指令：请根据以上系统消息中的规则和信息，开始你的独立行动。请记住：必须全程使用${getReplyLanguageName(code)}回复${simplifiedChineseBan}。]
[当前时间：${formatTime(new Date(), 'YYYY-MM-DD HH:mm:ss')}]`;
}
