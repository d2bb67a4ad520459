import {
  AI_BEHAVIOR_CONFIG,
  buildConstraints,
  DEFAULT_REPLY_LANGUAGE_CODE,
  describeMemories,
  filterUserMoments,
  getReplyLanguageName,
  lines,
} from '@/ai';
import { getServerTime } from '@/core/api/serverTime';
import type { Contact, MomentItem, UserProfile } from '@/model';
import { formatMomentsForPrompt } from './formatMomentsForPrompt';

interface CallPromptInput {
  contact?: Partial<Contact>;
  profile?: Partial<UserProfile>;
  /** The moments (posts in the feed) of all authors, in the order of the feed. */
  moments?: readonly MomentItem[];
}

const DAY_MS = 24 * 60 * 60 * 1000;
const MAX_MOMENTS = 10;

const formatLabelledText = (label: string, value: string | undefined) =>
  value ? [`${label}：${value}`] : [];

function describeRules({ contact, profile }: CallPromptInput): string {
  const languageCode = contact?.languageCode || DEFAULT_REPLY_LANGUAGE_CODE;
  return lines(
    `你正在和${profile?.name || '對方'}進行即時語音通話。`,
    '## 核心要求',
    '- 只說符合你角色的話。',
    '- 這是即時通話：回答要自然、口語、不急不徐，就像真的在講電話。',
    '- 可以偶爾有語助詞、停頓，或說到一半改口。',
    buildConstraints(true, languageCode).languageConstraint,
    '- 禁止使用任何括號（例如（）、【】或 *）描寫動作、表情、心理或環境。',
    '- 禁止書面語、總結的口吻和機器般的語氣。',
    '- 禁止條列、長篇解釋和旁白。',
    '- 禁止說出任何跳脫角色的話。',
  );
}

/** Returns an author's recent moments (posts in the feed) as a list, or '' if there are none. */
function describeMoments({ contact, profile, moments }: CallPromptInput, authorId = ''): string {
  const cutOff = getServerTime() - AI_BEHAVIOR_CONFIG.MOMENT_RECENT_DAYS * DAY_MS;
  const recent = filterUserMoments(moments, authorId, MAX_MOMENTS)
    .filter(({ createdAt }) => createdAt > cutOff)
    .slice(0, AI_BEHAVIOR_CONFIG.MOMENT_MAX_COUNT);
  const formattedMoments = formatMomentsForPrompt(recent, {
    includeImageDescription: true,
    includeInteractions: true,
    nameMap: { [profile?.id ?? '']: profile?.name, [contact?.id ?? '']: contact?.name },
  });
  return formattedMoments && `\n${formattedMoments}`;
}

function describeRole(call: CallPromptInput): string[] {
  const { contact = {} } = call;
  const { name = '', gender, status = '', isBusy, speakingStyle = '', languageCode } = contact;
  const language = getReplyLanguageName(languageCode || DEFAULT_REPLY_LANGUAGE_CODE);
  const style = speakingStyle || languageCode ? `平常使用${language}。${speakingStyle}` : '';
  return [
    `你是 ${name}${gender ? ` (${gender})` : ''}，目前狀態：${status}${isBusy ? '（忙碌）' : ''}`,
    ...formatLabelledText('角色設定', contact.aiPersona),
    ...formatLabelledText('說話風格', style),
    ...formatLabelledText('常用口頭禪', contact.commonExpressions),
    ...formatLabelledText('記憶', describeMemories(contact)),
    ...formatLabelledText('你的動態', describeMoments(call, contact.id)),
  ];
}

function describeUser(call: CallPromptInput): string[] {
  const { contact, profile } = call;
  const details = [
    ...formatLabelledText('姓名', profile?.name),
    ...formatLabelledText('性別', profile?.gender),
    ...formatLabelledText('角色設定', contact?.myPersona),
    ...formatLabelledText('對方動態', describeMoments(call, profile?.id)),
  ];
  return details.length > 0 ? ['', '## 對方資訊', ...details] : [];
}

/** Builds the system prompt of a voice call: how the role talks, who it is, and who is calling. */
export const getCallSystemPrompt = (call: CallPromptInput): string =>
  [
    describeRules(call),
    ['# 上下文', '', '## 你的資訊', ...describeRole(call), ...describeUser(call)].join('\n'),
  ].join('\n\n');
