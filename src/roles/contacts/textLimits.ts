import { truncate } from '@/core/app';
import type { AutoSummary, Contact } from '@/model';
import { GUIDES } from './guides';

interface LongTextLimitConfig {
  titleKey: string;
  maxLength: number;
  placeholderKey?: string;
}

/**
 * The long texts of a role and its chat: their maximum lengths, and the titles and placeholders in
 * the full-screen editor.
 */
export const fullscreenInputTitleMap = {
  aiPersona: { titleKey: '角色设定', maxLength: 20000, placeholderKey: GUIDES.aiPersona },
  speakingStyle: { titleKey: '表达风格', maxLength: 2000, placeholderKey: GUIDES.speakingStyle },
  commonExpressions: {
    titleKey: '习惯用语',
    maxLength: 3000,
    placeholderKey: GUIDES.commonExpressions,
  },
  memories: { titleKey: '重要记忆', maxLength: 1000 },
  myPersona: { titleKey: '我的人设', maxLength: 5000 },
  summaryPrompt: { titleKey: '总结提示词', maxLength: 1000 },
  summary: { titleKey: '当前聊天总结', maxLength: 1000 },
  greeting: { titleKey: '开场白', maxLength: 100, placeholderKey: GUIDES.greeting },
  appearance: { titleKey: '外观', maxLength: 500, placeholderKey: GUIDES.appearance },
  identity: { titleKey: '身份', maxLength: 20, placeholderKey: GUIDES.identity },
  intro: { titleKey: '角色简介', maxLength: 3000, placeholderKey: GUIDES.intro },
  firstMeeting: { titleKey: '初遇设定', maxLength: 500, placeholderKey: GUIDES.firstMeeting },
  creatorWords: { titleKey: '创作者的话', maxLength: 500, placeholderKey: GUIDES.creatorWords },
  creatorName: { titleKey: '创作者', maxLength: 20 },
} satisfies Record<string, LongTextLimitConfig>;

export type LongTextFieldId = keyof typeof fullscreenInputTitleMap;

const MAX_MEMORY_COUNT = 100;
const MIN_MESSAGES_BETWEEN_SUMMARIES = 10;

const truncateToLimit = <T>(text: T, id: LongTextFieldId): T =>
  typeof text === 'string'
    ? (truncate(text, fullscreenInputTitleMap[id].maxLength) as T & string)
    : text;

function applyAutoSummaryLimits(settings: AutoSummary): AutoSummary {
  const limited = {
    ...settings,
    interval: Math.max(MIN_MESSAGES_BETWEEN_SUMMARIES, settings.interval),
  };
  if (settings.prompt) limited.prompt = truncateToLimit(settings.prompt, 'summaryPrompt');
  if (settings.summary) limited.summary = truncateToLimit(settings.summary, 'summary');
  return limited;
}

/**
 * Returns a copy of a role in which texts that are too long are cut, and numbers that are too large
 * are reduced.
 */
export function cutOffContact<T extends Partial<Contact>>(contact: T): T {
  const limited: Partial<Contact> = { ...contact };
  for (const id of Object.keys(fullscreenInputTitleMap) as LongTextFieldId[]) {
    if (id === 'summary' || id === 'summaryPrompt' || !(id in limited)) continue;
    limited[id] = truncateToLimit(limited[id], id);
  }
  if (limited.memoryCount) limited.memoryCount = Math.min(MAX_MEMORY_COUNT, limited.memoryCount);
  if (limited.autoSummary) limited.autoSummary = applyAutoSummaryLimits(limited.autoSummary);
  return limited as T;
}
