import type { Contact } from '@/model';
import type { BOT_PERSONA_KEYS, RoleEditorMode } from '@/roles/contacts';

/** The fields of a role that the editor changes, and the ids of the role. */
export type RoleEditorSettings = Pick<
  Contact,
  'id' | 'serverId' | 'templateId' | (typeof BOT_PERSONA_KEYS)[number]
>;

export type RoleTextFieldName = keyof {
  [Field in keyof Contact as Contact[Field] extends string | undefined ? Field : never]: true;
};

export const getRoleEditorMode = ({
  creationMode,
}: Pick<Contact, 'creationMode'>): RoleEditorMode =>
  creationMode === 'professional' ? 'professional' : 'basic';

export const isBlankText = (text: unknown): boolean => typeof text !== 'string' || !text.trim();

/** The fields that the mode `professional` requires. Missing fields are reported in this order. */
export const PRO_FIELDS = [
  'age',
  'height',
  'birthday',
  'appearance',
  'identity',
  'aiPersona',
  'intro',
  'speakingStyle',
  'greeting',
] as const satisfies RoleTextFieldName[];

export type RequiredProModeField = (typeof PRO_FIELDS)[number];

export const MAX_ROLE_NAME_LENGTH = 20;
export const MAX_CREATOR_NAME_LENGTH = 20;

/** The names of the fields as translation keys. */
export const ROLE_FIELD_LABELS = {
  name: '昵称',
  age: '年龄',
  height: '身高',
  birthday: '生日',
  appearance: '外观',
  identity: '身份',
  aiPersona: '角色设定',
  intro: '角色简介',
  speakingStyle: '表达风格',
  commonExpressions: '习惯用语',
  firstMeeting: '初遇设定',
  greeting: '开场白',
  creatorName: '创作者',
  creatorWords: '创作者的话',
} as const satisfies Partial<Record<RoleTextFieldName, string>>;

export const PRO_LABELS: Readonly<Record<RequiredProModeField, string>> = ROLE_FIELD_LABELS;

/**
 * The fields that exist only in the professional mode of the role editor, not in the basic mode.
 */
export const PRO_ONLY_FIELDS = [
  'age',
  'birthday',
  'height',
  'appearance',
  'identity',
  'intro',
  'firstMeeting',
  'creatorWords',
] as const satisfies RoleTextFieldName[];

/**
 * Whether the user has changed the role in the form. `baseline` is the role without these changes.
 */
export const isDirty = ({
  baseline,
  settings,
}: {
  baseline?: RoleEditorSettings | null;
  settings?: RoleEditorSettings | null;
}): boolean => baseline !== settings && JSON.stringify(baseline) !== JSON.stringify(settings);
