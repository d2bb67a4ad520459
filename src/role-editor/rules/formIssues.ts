import { fullscreenInputTitleMap, type RoleEditorMode } from '@/roles/contacts';
import {
  isBlankText,
  PRO_FIELDS,
  PRO_LABELS,
  type RequiredProModeField,
  type RoleEditorSettings,
} from './fields';

export type RoleEditorIssue = { toastId: string } & (
  | {
      kind:
        | 'name_empty'
        | 'gender_required'
        | 'creator_required'
        | 'terms_required'
        | 'age_invalid'
        | 'age_min'
        | 'height_invalid';
    }
  | { kind: 'pro_field_required'; field: RequiredProModeField }
  | { kind: 'persona_too_long' }
);

interface RoleFormInput {
  settings?: RoleEditorSettings | null;
  creationMode: RoleEditorMode;
}

interface SubmittedRoleForm extends RoleFormInput {
  isCreate: boolean;
  agreedToTerms: boolean;
}

const MIN_AGE = 18;
const MAX_PERSONA_LENGTH = fullscreenInputTitleMap.aiPersona.maxLength;
const DIGITS_PATTERN = /^[0-9]+$/;

/**
 * Returns the first problem if a required field is empty, or if the user has not agreed to the
 * terms. Returns null if the form is complete.
 */
export function requiredIssue({
  settings,
  creationMode,
  isCreate,
  agreedToTerms,
}: SubmittedRoleForm): RoleEditorIssue | null {
  if (!settings || isBlankText(settings.name))
    return { kind: 'name_empty', toastId: 'role-name-empty' };
  if (!settings.gender) return { kind: 'gender_required', toastId: 'role-gender-required' };
  if (isBlankText(settings.creatorName)) {
    return { kind: 'creator_required', toastId: 'role-creator-required' };
  }
  if (creationMode !== 'professional') return null;
  const field = PRO_FIELDS.find((name) => isBlankText(settings[name]));
  if (field) return { kind: 'pro_field_required', toastId: `role-${field}-required`, field };
  return isCreate && !agreedToTerms
    ? { kind: 'terms_required', toastId: 'role-terms-required' }
    : null;
}

/** Whether all required fields are filled in, and the user has agreed to the terms. */
export const hasRequired = (form: SubmittedRoleForm): boolean => requiredIssue(form) === null;

/**
 * Returns a problem if the age or the height is invalid. Ignores empty fields, which
 * `requiredIssue` reports.
 */
export function ageHeightIssue({ settings, creationMode }: RoleFormInput): RoleEditorIssue | null {
  if (!settings || creationMode !== 'professional') return null;
  const [age, height] = [settings.age, settings.height].map((text) => text?.trim() ?? '');
  if (age) {
    if (!DIGITS_PATTERN.test(age)) return { kind: 'age_invalid', toastId: 'role-age-invalid' };
    if (Number(age) < MIN_AGE) return { kind: 'age_min', toastId: 'role-age-min' };
  }
  return height && !DIGITS_PATTERN.test(height)
    ? { kind: 'height_invalid', toastId: 'role-height-invalid' }
    : null;
}

/**
 * Returns a problem if the persona is too long, because the server would truncate it. A switch to
 * the basic mode can make the persona too long, because the texts of other fields are added to it.
 */
export const getPersonaLengthIssue = ({
  aiPersona = '',
}: RoleEditorSettings): RoleEditorIssue | null =>
  aiPersona.length > MAX_PERSONA_LENGTH
    ? { kind: 'persona_too_long', toastId: 'role-aiPersona-too-long' }
    : null;

type TranslateFunction = (key: string, values?: Record<string, unknown>) => string;

export function issueMessage(issue: RoleEditorIssue, t: TranslateFunction): string {
  switch (issue.kind) {
    case 'name_empty':
      return t('请输入角色昵称');
    case 'gender_required':
      return t('请选择角色性别');
    case 'creator_required':
      return t('请填写{{field}}', { field: t('创作者') });
    case 'pro_field_required':
      return t('请填写{{field}}', { field: t(PRO_LABELS[issue.field]) });
    case 'terms_required':
      return t('请确认创建者声明');
    case 'age_invalid':
      return t('请输入正确的年龄');
    case 'age_min':
      return t('年龄不得低于18岁');
    case 'height_invalid':
      return t('请输入正确的身高');
    case 'persona_too_long':
      return t('{{field}}超过{{max}}字，请删减后重试', {
        field: t('角色设定'),
        max: MAX_PERSONA_LENGTH,
      });
  }
}
