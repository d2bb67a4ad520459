import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { API_ERROR_TOAST } from '@/core/api';
import { i18n } from '@/core/i18n';
import { atomStore } from '@/core/state';
import { processWidgetAvatarUri } from '@/core/widget';
import type { Contact } from '@/model';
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
import type { RoleDraftAtom } from './useRoleDraft';

/**
 * The steps of a save, in their order. If a step fails, the save ends, and the value is `editing`
 * again.
 * - `checkingAvatar`: waits until the server has checked a new avatar. Skipped if there is no new
 *   avatar.
 * - `reviewing`: the server reviews the texts, and a sheet shows the progress
 * - `storing`: waits until the server has stored the role
 * - `accepted`: the server has stored the changes of an existing role, and the app is updating its
 *   own data, such as the avatars of groups. Skipped for new roles.
 * - `saved`: the editor closes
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

interface SaveRoleOptions {
  draftAtom: RoleDraftAtom;
  isCreate: boolean;
  agreedToTerms: boolean;
  /**
   * Resolves when a new avatar has been checked. The save waits for this promise, so that it
   * includes the avatar. Undefined if no check is running.
   */
  avatarCheck: Promise<void> | undefined;
  reviewRole: (settings: RoleEditorSettings) => Promise<RoleReviewResult>;
  /** Updates the group chats that contain the edited role. Never rejects. */
  updateGroups: (saved: Contact, baseline: Contact) => Promise<void>;
}

/** Returns whether the form is valid. If not, shows the first problem. */
function validateRoleForm(
  settings: RoleEditorSettings,
  { isCreate, agreedToTerms }: { isCreate: boolean; agreedToTerms: boolean },
): boolean {
  const form = { settings, creationMode: getRoleEditorMode(settings) };
  const issue =
    requiredIssue({ ...form, isCreate, agreedToTerms }) ??
    ageHeightIssue(form) ??
    getPersonaLengthIssue(settings);
  if (issue) toast.error(issueMessage(issue, i18n.t), { id: issue.toastId });
  return !issue;
}

function updateHomeScreenWidgetAvatar(saved: Contact, { avatar: oldAvatar }: Contact): void {
  if (typeof saved.avatar !== 'string' || saved.avatar === oldAvatar) return;
  void processWidgetAvatarUri(saved.avatar, typeof oldAvatar === 'string' ? oldAvatar : undefined);
}

const toStoredSettings = (settings: RoleEditorSettings): RoleEditorSettings => ({
  ...settings,
  creationMode: getRoleEditorMode(settings),
  creatorName: settings.creatorName?.trim() ?? '',
});

/** Saves the draft: checks the form, asks the server to review the texts, and stores the role. */
export function useSaveRole({
  draftAtom,
  isCreate,
  agreedToTerms,
  avatarCheck,
  reviewRole,
  updateGroups,
}: SaveRoleOptions) {
  const { t } = useTranslation();
  const isRunning = useRef(false);
  const isOpen = useIsMounted();
  const [step, setStep] = useState<RoleSaveStep>('editing');

  /** Stores the role on the server and on the device. Resolves to whether this succeeded. */
  const storeRole = async (
    settings: RoleEditorSettings,
    baseline: RoleEditorSettings,
  ): Promise<boolean> => {
    if (isCreate) return createContact(settings);
    const isUpdated = await updateContact({
      baseline,
      settings,
      onAccepted: () => setStep('accepted'),
    });
    if (isUpdated) await updateGroups(settings, baseline);
    return isUpdated;
  };

  const finishSave = (saved: RoleEditorSettings, baseline: RoleEditorSettings): void => {
    updateHomeScreenWidgetAvatar(saved, baseline);
    // This success toast replaces the error toast of an earlier attempt to save.
    toast.success(isCreate ? t('创建成功') : t('保存成功'), API_ERROR_TOAST);
    sensorTrack.clearSessionId();
  };

  /**
   * Reviews and stores the draft. Resolves to whether the role is saved. If not, the user has
   * already seen the reason, or the screen has closed. Never rejects.
   */
  const saveDraft = async (): Promise<boolean> => {
    const formOptions = { isCreate, agreedToTerms };
    if (!validateRoleForm(atomStore.get(draftAtom).settings, formOptions)) return false;
    if (avatarCheck) {
      setStep('checkingAvatar');
      await avatarCheck;
    }

    setStep('reviewing');
    const review = await reviewRole(atomStore.get(draftAtom).settings);
    if (!isOpen() || !review.approved) return false;
    // Check the form again, because the review may have removed all words of a required field.
    if (!validateRoleForm(review.settings, formOptions)) return false;

    setStep('storing');
    const { baseline } = atomStore.get(draftAtom);
    const settings = toStoredSettings(review.settings);
    const isStored = await storeRole(settings, baseline);
    // If the user has signed out in the meantime, the screen is closed, so show nothing.
    if (!isOpen() || !isStored) return false;
    finishSave(settings, baseline);
    return true;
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

  return { save, step };
}
