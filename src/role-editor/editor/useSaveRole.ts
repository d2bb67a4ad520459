import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useGroupAvatarRefresh } from '@/chat';
import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { processWidgetAvatarUri } from '@/core/widget';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import type { RoleReviewResult } from '../review/reviewRoleSettings';
import {
  ageHeightIssue,
  getPersonaLengthIssue,
  getRoleEditorMode,
  issueMessage,
  requiredIssue,
  type RoleEditorSettings,
} from '../rules';
import { createContact } from '../save/createContact';
import { updateContact } from '../save/updateContact';
import type { RoleDraft } from './roleDraft';

/**
 * The steps of a save, in their order. If a step fails, the save ends, and the value is `editing`
 * again.
 * - `checkingAvatar`: waits until the server has checked a new avatar. Skipped if no check is
 *   running.
 * - `reviewing`: the server reviews the texts, and a sheet shows the progress.
 * - `storing`: waits until the server has stored the role.
 * - `accepted`: the server has stored the changes of an existing role, and the app is updating its
 *   own data, such as the avatars of groups. Skipped for new roles.
 * - `saved`: the editor closes.
 */
export type RoleSaveStep =
  'editing' | 'checkingAvatar' | 'reviewing' | 'storing' | 'accepted' | 'saved';

/**
 * Whether a loading screen covers the form, so that the user cannot leave the editor. False during
 * the step `reviewing`, in which a sheet covers the form instead.
 */
export const isRoleEditorLockedBySaving = (step: RoleSaveStep): boolean =>
  step === 'checkingAvatar' || step === 'storing' || step === 'accepted';

export const hasServerAcceptedRole = (step: RoleSaveStep): boolean =>
  step === 'accepted' || step === 'saved';

interface RoleFormValidationOptions {
  isCreate: boolean;
  agreedToTerms: boolean;
}

/** Shows a toast about the first problem in the form. Returns whether there is a problem. */
function showFormIssue(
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

function updateHomeScreenWidgetAvatar(
  { avatar }: RoleEditorSettings,
  { avatar: oldAvatar }: RoleEditorSettings,
): void {
  if (typeof avatar !== 'string' || avatar === oldAvatar) return;
  void processWidgetAvatarUri(avatar, typeof oldAvatar === 'string' ? oldAvatar : undefined);
}

/**
 * Returns a function that updates an edited role in its group chats. The form must also render
 * `GroupAvatarAuditComponent`, which draws the new avatars of the groups.
 */
function useUpdateRoleInGroups() {
  const {
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent,
  } = useGroupAvatarRefresh();

  /** Never rejects. */
  const updateRoleInGroups = async (
    saved: RoleEditorSettings,
    baseline: RoleEditorSettings,
  ): Promise<void> => {
    if (saved.avatar !== baseline.avatar) {
      // This call also updates the role's name in the groups, so a new name needs no second call.
      await refreshGroupAvatarsForContact(saved);
    } else if (saved.name !== baseline.name) {
      refreshGroupMembersForContact(saved);
    }
  };
  return { updateRoleInGroups, GroupAvatarAuditComponent };
}

interface SaveRoleOptions extends RoleFormValidationOptions {
  getDraft: () => RoleDraft;
  /**
   * If a new avatar is being checked, returns a promise that resolves after the check. The save
   * waits for this promise, so that it includes the avatar.
   */
  getAvatarCheck: () => Promise<void> | undefined;
  reviewRole: (settings: RoleEditorSettings) => Promise<RoleReviewResult>;
}

/** Saves the draft: checks the form, asks the server to review the texts, and stores the role. */
export function useSaveRole({
  getDraft,
  isCreate,
  agreedToTerms,
  getAvatarCheck,
  reviewRole,
}: SaveRoleOptions) {
  const { t } = useTranslation();
  const isRunning = useRef(false);
  const isOpen = useIsMounted();
  const [step, setStep] = useState<RoleSaveStep>('editing');
  const { updateRoleInGroups, GroupAvatarAuditComponent } = useUpdateRoleInGroups();

  /**
   * Stores the role on the server and on the device. Resolves to whether this succeeded. If not, the
   * user has already seen the reason, or has signed out. Never rejects.
   */
  const storeRole = async (
    settings: RoleEditorSettings,
    baseline: RoleEditorSettings,
  ): Promise<boolean> => {
    const isStored = isCreate
      ? await createContact(settings)
      : await updateContact({ baseline, settings, onAccepted: () => setStep('accepted') });
    if (!isStored) return false;
    updateHomeScreenWidgetAvatar(settings, baseline);
    if (!isCreate) await updateRoleInGroups(settings, baseline);
    return true;
  };

  /** Reviews and stores the draft. Resolves to whether the role is saved. Never rejects. */
  const saveDraft = async (): Promise<boolean> => {
    const formOptions = { isCreate, agreedToTerms };
    if (showFormIssue(getDraft().settings, formOptions)) return false;
    const avatarCheck = getAvatarCheck();
    if (avatarCheck) {
      setStep('checkingAvatar');
      await avatarCheck;
    }

    // Read the draft only now, because the avatar check may have added the new avatar. Until the
    // save ends, a sheet or a loading screen covers the form, so the user cannot change the draft.
    const { settings: draftSettings, baseline } = getDraft();
    setStep('reviewing');
    const review = await reviewRole(draftSettings);
    if (!isOpen() || !review.approved) return false;
    // Check the form again, because the review may have removed all words of a required field.
    if (showFormIssue(review.settings, formOptions)) return false;

    setStep('storing');
    const settings = {
      ...review.settings,
      creationMode: getRoleEditorMode(review.settings),
      creatorName: review.settings.creatorName?.trim() ?? '',
    };
    const isStored = await storeRole(settings, baseline);
    if (isStored && isOpen()) {
      // This success toast replaces the error toast of an earlier attempt to save.
      toast.success(isCreate ? t('创建成功') : t('保存成功'), API_ERROR_TOAST);
    }
    return isStored;
  };

  const save = async (): Promise<void> => {
    if (isRunning.current) return;
    isRunning.current = true;
    let isSaved = false;
    try {
      isSaved = await saveDraft();
    } finally {
      isRunning.current = false;
      setStep(isSaved ? 'saved' : 'editing');
    }
  };

  return { save, step, GroupAvatarAuditComponent };
}
