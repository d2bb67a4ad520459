import { GUIDES, type RoleEditorMode, type RoleFieldWithWritingGuide } from '@/roles/contacts';

export interface LongTextFieldConfig {
  field: RoleFieldWithWritingGuide;
  isRequired?: boolean;
  /** The text below the title. Like all texts in this file, it is a translation key. */
  subtitle?: string;
  badge?: string;
  badgeVariant?: 'private' | 'public';
  placeholder: string;
  /**
   * Whether `placeholder` also appears in the full-screen editor. By default, the full-screen
   * editor shows the field's instructions from `GUIDES`.
   */
  hasOwnPlaceholder?: boolean;
}

const PERSONA_FIELD: LongTextFieldConfig = {
  field: 'aiPersona',
  subtitle: '设定角色的性格、背景和行为特征',
  placeholder: '用故事的形式写下角色设定，例如年龄、性格、秘密、习惯等',
  hasOwnPlaceholder: true,
};

const GREETING_FIELD: LongTextFieldConfig = {
  field: 'greeting',
  placeholder: '例如：好久不见！',
  hasOwnPlaceholder: true,
};

const SPEAKING_STYLE_FIELD: LongTextFieldConfig = {
  field: 'speakingStyle',
  subtitle: '角色的语言特点和说话方式',
  placeholder: GUIDES.speakingStyle,
};

const COMMON_EXPRESSIONS_FIELD: LongTextFieldConfig = {
  field: 'commonExpressions',
  subtitle: '设置角色常用的表达小句或口头禅',
  placeholder: GUIDES.commonExpressions,
};

const createFieldWithWritingTips = (
  field: RoleFieldWithWritingGuide,
  details?: Partial<LongTextFieldConfig>,
): LongTextFieldConfig => ({
  field,
  placeholder: GUIDES[field],
  ...details,
});

/** The role's appearance and identity. Only `professional` mode shows these fields. */
export const ROLE_APPEARANCE_TEXT_FIELDS = [
  createFieldWithWritingTips('appearance', { isRequired: true }),
  createFieldWithWritingTips('identity', { isRequired: true }),
];

const PRO_MODE_LONG_TEXT_FIELDS = [
  createFieldWithWritingTips('aiPersona', {
    isRequired: true,
    badge: '非公开，仅供模型读取',
    badgeVariant: 'private',
  }),
  createFieldWithWritingTips('intro', {
    isRequired: true,
    badge: '公开，模型不读取，展示给用户',
    badgeVariant: 'public',
  }),
  { ...SPEAKING_STYLE_FIELD, isRequired: true },
  COMMON_EXPRESSIONS_FIELD,
  createFieldWithWritingTips('firstMeeting'),
  createFieldWithWritingTips('greeting', { isRequired: true }),
];

export const CREATOR_MESSAGE_FIELD = createFieldWithWritingTips('creatorWords');

/**
 * Returns the text fields for a role's persona and way of speaking. In the basic mode, only new
 * roles also have a field for the greeting, because existing roles have already sent their
 * greeting.
 */
export function getLongTextFields(mode: RoleEditorMode, isCreate: boolean): LongTextFieldConfig[] {
  if (mode === 'professional') return PRO_MODE_LONG_TEXT_FIELDS;
  const texts = [PERSONA_FIELD, SPEAKING_STYLE_FIELD, COMMON_EXPRESSIONS_FIELD];
  return isCreate ? [...texts, GREETING_FIELD] : texts;
}
