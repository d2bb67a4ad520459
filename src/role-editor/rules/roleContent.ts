import { stripSensitiveWords } from '@/ai';
import { isBlankText, type RoleEditorSettings, type RoleTextFieldName } from './fields';

/**
 * The field names in the text that is sent to the moderation service. Never translate them, because
 * the service expects Chinese names.
 */
const MODERATION_FIELD_NAMES = {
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
} as const satisfies Partial<Record<RoleTextFieldName, string>>;

export type ModeratedField = keyof typeof MODERATION_FIELD_NAMES;

const MODERATED_FIELDS = Object.keys(MODERATION_FIELD_NAMES) as ModeratedField[];

/**
 * Joins the texts of a role into a single text. The server checks this text for forbidden content
 * before the role is saved.
 */
export const roleContent = (settings?: RoleEditorSettings | null): string =>
  settings
    ? [
        '当前角色信息：',
        ...MODERATED_FIELDS.map(
          (field) => `- ${MODERATION_FIELD_NAMES[field]}：${settings[field] ?? ''}`,
        ),
      ].join('\n')
    : '';

/**
 * The fields from which the app removes words that were rejected by moderation. The name is not
 * included, because only the user may change it.
 */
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
] as const satisfies ModeratedField[];

type WordsRefusedByModeration = readonly string[] | null;

/** Whether a text contains a word that was rejected by moderation. */
export const hasSensitive = (text?: string | null, words?: WordsRefusedByModeration): boolean =>
  !!text && !!words?.some((word) => text.includes(word));

/** Removes the refused words, which the server returns as `hint`, from a role's texts. */
export function stripHints(
  settings: RoleEditorSettings,
  words?: WordsRefusedByModeration,
): RoleEditorSettings {
  if (!words?.length) return settings;
  const cleaned = { ...settings };
  for (const field of SENSITIVE_FIELDS) {
    const text = settings[field];
    if (typeof text === 'string') cleaned[field] = stripSensitiveWords(text, words);
  }
  return cleaned;
}

/** Returns the labels of the fields that contain a word that moderation has refused. */
export const hitFields = (
  settings: RoleEditorSettings | null | undefined,
  words: WordsRefusedByModeration | undefined,
  labels: Record<ModeratedField, string>,
): string[] =>
  settings
    ? MODERATED_FIELDS.filter(
        (field) => !isBlankText(settings[field]) && hasSensitive(settings[field], words),
      ).map((field) => labels[field])
    : [];
