import { useEffect, useEffectEvent, useState } from 'react';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { useAvatarCheck } from '../review/useAvatarCheck';
import { useAvatarPicker } from '../review/useAvatarPicker';
import { useRoleReview } from '../review/useRoleReview';
import {
  getRoleEditorMode,
  hasRequired,
  isDirty,
  stripHints,
  type RoleEditorSettings,
} from '../rules';
import { useCopyEditedBackgroundsToForm } from './backgroundEditing';
import { isRoleEditorLockedBySaving } from './roleSaveStep';
import type { SaveRoleOptions } from './saveRole';
import { useAskBeforeLeavingEditor } from './useAskBeforeLeavingEditor';
import { useLeaveAfterSave } from './useLeaveAfterSave';
import { useLeaveIfEditingBlocked } from './useLeaveIfEditingBlocked';
import type { RoleAuthor } from './useRoleAuthor';
import { useRoleDraft } from './useRoleDraft';
import { useSaveRole } from './useSaveRole';

export interface RoleFormOptions {
  initialSettings: RoleEditorSettings;
  isCreate: boolean;
  /** The stored role, which may change while the form is open. Missing for a new role. */
  role?: Contact;
  author: RoleAuthor;
  /**
   * Whether the server checks the role's texts as soon as the form opens, so that the user sees
   * what to change.
   */
  isReviewedOnOpen: boolean;
}

/** The state of the role editor's form, and the functions that change and save the role. */
export function useRoleForm({
  initialSettings,
  isCreate,
  role,
  author,
  isReviewedOnOpen,
  groupUpdates,
}: RoleFormOptions & Pick<SaveRoleOptions, 'groupUpdates'>) {
  const { draft, getDraft, setSettingsFromUser, toggleCreationMode } = useRoleDraft(
    initialSettings,
    author,
  );
  const { settings } = draft;
  const mode = getRoleEditorMode(settings);
  const isChanged = isDirty(draft);
  const [agreedToTerms, setAgreedToTerms] = useState(false);

  useCopyEditedBackgroundsToForm(initialSettings.id, setSettingsFromUser);
  const { startAvatarCheck, getRunningAvatarCheck } = useAvatarCheck((avatar) =>
    setSettingsFromUser((now) => ({ ...now, avatar })),
  );
  const avatarPicker = useAvatarPicker(startAvatarCheck);

  const { roleModal, closeRoleModal, reviewRole } = useRoleReview({
    isCreate,
    // Remove the words from the current settings, not from the settings that were reviewed. The
    // form may have changed since the review began, for example because of a new avatar.
    removeWordsFromForm: (words) => setSettingsFromUser((now) => stripHints(now, words)),
  });
  const reviewOpenedRole = useEffectEvent(() => {
    if (isReviewedOnOpen) void reviewRole(initialSettings);
  });
  useEffect(() => {
    reviewOpenedRole();
  }, []);

  const { save, step } = useSaveRole({
    getDraft,
    isCreate,
    agreedToTerms,
    getAvatarCheck: getRunningAvatarCheck,
    reviewRole,
    groupUpdates,
  });
  const isSaved = step === 'saved';
  const isLockedBySaving = isRoleEditorLockedBySaving(step);

  const leave = useAskBeforeLeavingEditor({
    isCreate,
    hasUnsavedChanges: isChanged && !isSaved,
    isLockedBySaving,
    save,
  });
  useLeaveAfterSave({ isSaved, newRoleId: isCreate ? initialSettings.id : undefined, leave });
  // After the server has accepted the user's changes, it may block the role for a review. The
  // editor must then stay open until the save is complete.
  const isAcceptedByServer = step === 'accepted' || isSaved;
  useLeaveIfEditingBlocked(isAcceptedByServer ? undefined : role, leave);
  // End the session that groups events in analytics.
  useEffect(() => () => sensorTrack.clearSessionId(), []);

  return {
    settings,
    setSettingsFromUser,
    mode,
    toggleCreationMode,
    isChanged,
    isComplete: hasRequired({ settings, creationMode: mode, isCreate, agreedToTerms }),
    agreedToTerms,
    toggleAgreedToTerms: () => setAgreedToTerms((isAgreed) => !isAgreed),
    avatarPicker,
    roleModal,
    closeRoleModal,
    save,
    isLockedBySaving,
  };
}
