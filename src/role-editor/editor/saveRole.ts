import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import type { RoleReviewResult } from '../review/reviewRoleSettings';
import type { RoleEditorSettings } from '../rules';
import type { RoleDraft } from './roleDraft';
import { storeRole, type GroupUpdates } from './storeRole';
import { validateRoleForm, type RoleFormValidationOptions } from './validateRoleForm';

/**
 * The steps of a save, in their order. If a step fails, the value is `editing` again.
 * - `checkingAvatar`: the server is checking a new avatar. Skipped if no check is running.
 * - `reviewing`: the server reviews the texts, and a sheet shows the progress.
 * - `storing`: the server is storing the role.
 * - `accepted`: the server has stored an existing role, and the app is updating its own data.
 *   Skipped for new roles.
 * - `saved`: the editor closes.
 */
export type RoleSaveStep =
  'editing' | 'checkingAvatar' | 'reviewing' | 'storing' | 'accepted' | 'saved';

/**
 * Whether a loading screen covers the form, so that the user cannot leave the editor. False during
 * the step `reviewing`, in which a sheet covers the form instead.
 */
export const isFormLockedBySaving = (step: RoleSaveStep): boolean =>
  step === 'checkingAvatar' || step === 'storing' || step === 'accepted';

export interface SaveRoleOptions extends RoleFormValidationOptions {
  /** Returns the newest draft, with the changes that were made since the save began. */
  getDraft: () => RoleDraft;
  /**
   * If a new avatar is being checked, returns a promise that resolves to whether the avatar is
   * accepted.
   */
  getAvatarCheck: () => Promise<boolean> | undefined;
  reviewRole: (settings: RoleEditorSettings) => Promise<RoleReviewResult>;
  groupUpdates: GroupUpdates;
}

/**
 * Validates the role in the editor's form, has the server review it, and stores it. Resolves to
 * whether the role was saved. Shows errors to the user, and never rejects.
 */
export async function saveRole(
  options: SaveRoleOptions,
  { isOpen, onStep }: { isOpen: () => boolean; onStep: (step: RoleSaveStep) => void },
): Promise<boolean> {
  const { isCreate, getDraft, getAvatarCheck, reviewRole, groupUpdates } = options;
  if (!validateRoleForm(getDraft().settings, options)) return false;

  const avatarCheck = getAvatarCheck();
  if (avatarCheck) {
    onStep('checkingAvatar');
    const isAvatarAccepted = await avatarCheck;
    if (!isAvatarAccepted) return false;
  }

  // Read the draft after the avatar check, which adds the accepted avatar to the draft. Until the
  // save ends, a sheet or a loading screen covers the form, so the user cannot change the draft.
  const { settings, baseline } = getDraft();
  onStep('reviewing');
  const review = await reviewRole(settings);
  if (!isOpen() || !review.approved) return false;
  // Validate the form again, because the review may have removed all words of a required field.
  if (!validateRoleForm(review.settings, options)) return false;

  onStep('storing');
  const isStored = await storeRole(review.settings, {
    isCreate,
    baseline,
    groupUpdates,
    onAccepted: () => onStep('accepted'),
  });
  // This success toast replaces the error toast of an earlier attempt to save.
  if (isStored && isOpen()) {
    toast.success(i18n.t(isCreate ? '创建成功' : '保存成功'), API_ERROR_TOAST);
  }
  return isStored;
}
