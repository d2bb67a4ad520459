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

/** Shows a toast about the first problem in the form. Returns whether there is a problem. */
export function showFormIssue(
  settings: RoleEditorSettings,
  { isCreate, agreedToTerms }: RoleFormValidationOptions,
): boolean {
  const form = { settings, creationMode: getRoleEditorMode(settings) };
  const issue =
    requiredIssue({ ...form, isCreate, agreedToTerms }) ??
    ageHeightIssue(form) ??
    getPersonaLengthIssue(settings);
  if (!issue) return false;
  toast.error(issueMessage(issue, i18n.t), { id: issue.toastId });
  return true;
}
