import { stripSensitiveWords } from '@/ai';
import { isBlank, type RoleEditorSettings, type RoleText } from './fields';

/** What the moderation reads. Its rules know these labels, so they are never translated. */
const CONTENT_LABELS = {
  name: '昵称',
  aiPersona: '人设设定',
  appearance: '外观',
  identity: '身份',
  intro: '角色简介',
  speakingStyle: '表达风格',
  commonExpressions: '习惯用语',
  firstMeeting: '初遇设定',
  greeting: '开场白',
  creatorName: '创作者',
  creatorWords: '创作者的话',
} as const satisfies Partial<Record<RoleText, string>>;

export type ReviewedField = keyof typeof CONTENT_LABELS;

const REVIEWED_FIELDS = Object.keys(CONTENT_LABELS) as ReviewedField[];

export const roleContent = (settings?: RoleEditorSettings | null): string =>
  settings
    ? [
        '当前角色信息：',
        ...REVIEWED_FIELDS.map((field) => `- ${CONTENT_LABELS[field]}：${settings[field] ?? ''}`),
      ].join('\n')
    : '';

/** The review never rewrites a name by itself. */
export const SENSITIVE_FIELDS = [
  'aiPersona',
  'speakingStyle',
  'commonExpressions',
  'greeting',
  'appearance',
  'identity',
  'intro',
  'firstMeeting',
  'creatorName',
  'creatorWords',
] as const satisfies ReviewedField[];

type Words = readonly string[] | null;

export const hasSensitive = (text?: string | null, words?: Words): boolean =>
  !!text && !!words?.some((word) => text.includes(word));

/** The record without the words that the moderation named. */
export function stripHints(settings: RoleEditorSettings, words?: Words): RoleEditorSettings {
  if (!words?.length) return settings;
  const cleaned = { ...settings };
  for (const field of SENSITIVE_FIELDS) {
    const text = settings[field];
    if (typeof text === 'string') cleaned[field] = stripSensitiveWords(text, words);
  }
  return cleaned;
}

/** The labels of the fields in which the words stand. */
export const hitFields = (
  settings: RoleEditorSettings | null | undefined,
  words: Words | undefined,
  labels: Record<ReviewedField, string>,
): string[] =>
  settings
    ? REVIEWED_FIELDS.filter(
        (field) => !isBlank(settings[field]) && hasSensitive(settings[field], words),
      ).map((field) => labels[field])
    : [];
