/*
 * Checks the role's settings in a fixed order: required fields, age and height, then persona
 * length. Only the first issue found becomes a toast.
 */
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import {
  ageHeightIssue,
  getPersonaLengthIssue,
  getRoleEditorMode,
  issueMessage,
  requiredIssue,
  type RoleEditorSettings,
} from '../rules';

export interface RoleFormValidationOptions {
  isCreate: boolean;
  agreedToTerms: boolean;
}

/** Returns whether the form is valid. If not, shows a toast about the first problem. */
export function validateRoleForm(
  settings: RoleEditorSettings,
  { isCreate, agreedToTerms }: RoleFormValidationOptions,
): boolean {
  const form = { settings, creationMode: getRoleEditorMode(settings) };
  // `??` skips the remaining checks once one returns an issue.
  const issue =
    requiredIssue({ ...form, isCreate, agreedToTerms }) ??
    ageHeightIssue(form) ??
    getPersonaLengthIssue(settings);
  if (!issue) return true;
  // Uses `i18n.t`, because a plain function cannot call `useTranslation`.
  toast.error(issueMessage(issue, i18n.t), { id: issue.toastId });
  return false;
}
