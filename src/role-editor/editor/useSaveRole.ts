import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useGroupAvatarRefresh } from '@/chat';
import { sensorTrack } from '@/core/analytics';
import { API_ERROR_TOAST } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { store } from '@/core/state';
import { processWidgetAvatarUri } from '@/core/widget';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useIsMounted } from '@/ui/kit/useIsMounted';
import type { RoleReviewResult } from '../review/reviewRoleSettings';
import {
  ageHeightIssue,
  getCreationMode,
  getPersonaLengthIssue,
  issueMessage,
  requiredIssue,
  type RoleEditorSettings,
} from '../rules';
import { createContact } from '../save/createContact';
import { updateContact } from '../save/updateContact';
import type { RoleDraftAtom } from './useRoleDraft';

/**
 * - `editing`: the user can edit the form, or the review's sheet is open
 * - `waiting`: the form is locked until a new avatar is checked, or until the server responds
 * - `accepted`: the server has stored the changes of an existing role, and the app is updating its
 *   own data, such as the avatars of groups
 * - `saved`: all steps of the save have succeeded, and the editor closes
 */
export type RoleSaveStep = 'editing' | 'waiting' | 'accepted' | 'saved';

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
}

function updateWidgetAvatar(saved: Contact, { avatar: oldAvatar }: Contact): void {
  if (typeof saved.avatar !== 'string' || saved.avatar === oldAvatar) return;
  void processWidgetAvatarUri(saved.avatar, typeof oldAvatar === 'string' ? oldAvatar : undefined);
}

/** Saves the draft: checks the form, asks the server to review the texts, and stores the role. */
export function useSaveRole({
  draftAtom,
  isCreate,
  agreedToTerms,
  avatarCheck,
  reviewRole,
}: SaveRoleOptions) {
  const { t } = useTranslation();
  const isRunning = useRef(false);
  const isOpen = useIsMounted();
  const [step, setStep] = useState<RoleSaveStep>('editing');
  const groups = useGroupAvatarRefresh();

  /** Returns whether the form is valid. If not, shows the first problem. */
  const checkForm = (settings: RoleEditorSettings): boolean => {
    const form = { settings, creationMode: getCreationMode(settings) };
    const issue =
      requiredIssue({ ...form, isCreate, agreedToTerms }) ??
      ageHeightIssue(form) ??
      getPersonaLengthIssue(settings);
    if (issue) toast.error(issueMessage(issue, t), { id: issue.toastId });
    return !issue;
  };

  /** Updates the role's name and avatar in its groups. */
  const refreshGroups = async (saved: Contact, baseline: Contact): Promise<void> => {
    if (saved.avatar === baseline.avatar) {
      if (saved.name !== baseline.name) groups.refreshGroupMembersForContact(saved);
      return;
    }
    try {
      await groups.refreshGroupAvatarsForContact(saved);
    } catch (error) {
      logger.warning('[group] refresh group avatars after role update failed', error);
    }
  };

  const storeRole = async (
    settings: RoleEditorSettings,
    baseline: RoleEditorSettings,
  ): Promise<boolean> => {
    if (isCreate) return createContact(settings);
    const onAccepted = () => setStep('accepted');
    const isUpdated = await updateContact({ baseline, settings, onAccepted });
    if (isUpdated) await refreshGroups(settings, baseline);
    return isUpdated;
  };

  /**
   * Resolves to whether the role is saved. If not, the user has seen the reason in a toast or in
   * the review's sheet, or the screen has closed.
   */
  const saveDraft = async (): Promise<boolean> => {
    if (!checkForm(store.get(draftAtom).settings)) return false;
    if (avatarCheck) {
      setStep('waiting');
      await avatarCheck;
      setStep('editing');
    }
    const review = await reviewRole(store.get(draftAtom).settings);
    if (!isOpen() || !review.approved) return false;
    // The review may have removed all words of a required field, so check the form again.
    if (!checkForm(review.settings)) return false;

    setStep('waiting');
    const { baseline } = store.get(draftAtom);
    const settings: RoleEditorSettings = {
      ...review.settings,
      creationMode: getCreationMode(review.settings),
      creatorName: review.settings.creatorName?.trim() ?? '',
    };
    const isStored = await storeRole(settings, baseline);
    if (!isOpen() || !isStored) return false;
    updateWidgetAvatar(settings, baseline);
    // Replaces the error toast of an earlier attempt to save.
    toast.success(isCreate ? t('创建成功') : t('保存成功'), API_ERROR_TOAST);
    sensorTrack.clearSessionId();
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

  return { save, step, GroupAvatarAuditComponent: groups.GroupAvatarAuditComponent };
}
