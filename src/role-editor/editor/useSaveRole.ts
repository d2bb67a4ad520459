import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useGroupAvatarRefresh } from '@/chat';
import { sensorTrack } from '@/core/analytics';
import { API_TOAST } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { processWidgetAvatarUri } from '@/core/widget';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { useIsOpen } from '@/ui/kit/useIsOpen';
import {
  ageHeightIssue,
  issueMessage,
  modeOf,
  personaLengthIssue,
  requiredIssue,
  type RoleEditorIssue,
  type RoleEditorSettings,
} from '../rules';
import type { RoleReviewResult } from '../review/reviewRoleSettings';
import { createContact } from '../save/createContact';
import { updateContact } from '../save/updateContact';

interface SavedForm {
  getSettings: () => RoleEditorSettings;
  baseline: RoleEditorSettings;
  isCreate: boolean;
  agreedToTerms: boolean;
  getRunningCheck: () => Promise<void> | undefined;
  reviewBeforeSave: () => Promise<RoleReviewResult>;
  /** The stored role will change now, by this save. */
  onAccepted: () => void;
}

/** The widget shows the new face too; nobody waits for that. */
function refreshWidget(saved: Contact, { avatar: before }: Contact): void {
  if (typeof saved.avatar !== 'string' || saved.avatar === before) return;
  void processWidgetAvatarUri(saved.avatar, typeof before === 'string' ? before : undefined);
}

/** Saves the form, one time at a time, from the first check until the screen is left. */
export function useSaveRole({
  getSettings,
  baseline,
  isCreate,
  agreedToTerms,
  getRunningCheck,
  reviewBeforeSave,
  onAccepted,
}: SavedForm) {
  const { t } = useTranslation();
  const isRunning = useRef(false);
  const isOpen = useIsOpen();
  /** Whether the form is covered: what is typed now would be lost. */
  const [isBusy, setIsBusy] = useState(false);
  const [savedId, setSavedId] = useState<string>();

  const groups = useGroupAvatarRefresh();
  /** The groups that the role is in show its new face and name too. */
  const refreshGroups = async (saved: Contact): Promise<void> => {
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

  const findIssue = (settings: RoleEditorSettings): RoleEditorIssue | null => {
    const form = { settings, creationMode: modeOf(settings) };
    return (
      requiredIssue({ ...form, isCreate, agreedToTerms }) ??
      ageHeightIssue(form) ??
      personaLengthIssue(settings)
    );
  };
  const isFilled = (settings: RoleEditorSettings): boolean => {
    const issue = findIssue(settings);
    if (issue) toast.error(issueMessage(issue, t), { id: issue.toastId });
    return !issue;
  };

  const whileCovered = async <Result>(work: () => Promise<Result>): Promise<Result> => {
    setIsBusy(true);
    try {
      return await work();
    } finally {
      setIsBusy(false);
    }
  };

  const run = async () => {
    if (!isFilled(getSettings())) return;
    const newFace = getRunningCheck();
    if (newFace) await whileCovered(() => newFace);
    const review = await reviewBeforeSave();
    // Taking words out may have emptied a field.
    if (!isOpen.current || !review.approved || !isFilled(review.settings)) return;

    const settings: RoleEditorSettings = {
      ...review.settings,
      creationMode: modeOf(review.settings),
      creatorName: review.settings.creatorName?.trim() ?? '',
    };
    const isSaved = await whileCovered(async () => {
      if (isCreate) return createContact(settings);
      const isUpdated = await updateContact({ baseline, settings, onAccepted });
      if (isUpdated) await refreshGroups(settings);
      return isUpdated;
    });
    if (!isOpen.current || !isSaved) return;
    refreshWidget(settings, baseline);
    // An earlier try may have failed a moment ago, and its toast would contradict this one.
    toast.success(isCreate ? t('创建成功') : t('保存成功'), API_TOAST);
    sensorTrack.clearSessionId();
    setSavedId(settings.id);
  };

  const save = async () => {
    if (isRunning.current) return;
    isRunning.current = true;
    try {
      await run();
    } finally {
      isRunning.current = false;
    }
  };

  return { save, isBusy, savedId, GroupAvatarAuditComponent: groups.GroupAvatarAuditComponent };
}
