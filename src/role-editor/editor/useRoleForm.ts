import { useState } from 'react';
import type { Contact } from '@/model';
import { useAvatarPicker } from '../review/useAvatarPicker';
import { useRoleReview } from '../review/useRoleReview';
import { getRoleEditorMode, hasRequired, isDirty, type RoleEditorSettings } from '../rules';
import { useCopyEditedBackgroundsToForm } from './backgroundEditing';
import type { NicknamesOfRoleCreator } from './useUserAndCreatorNicknames';
import { useLeaveEditor } from './useLeaveEditor';
import { useRoleDraft } from './useRoleDraft';
import { isRoleEditorLockedBySaving, useSaveRole } from './useSaveRole';

export interface RoleFormOptions {
  initialSettings: RoleEditorSettings;
  isCreate: boolean;
  /** The stored role, which may change while the form is open. Missing for a new role. */
  role?: Contact;
  names: NicknamesOfRoleCreator;
  /**
   * Whether the server checks the role's texts as soon as the form opens, so that the user sees what
   * to change.
   */
  isReviewedOnOpen: boolean;
}

/** The state of the role editor's form, and the functions that change and save the role. */
export function useRoleForm({
  initialSettings,
  isCreate,
  role,
  names,
  isReviewedOnOpen,
}: RoleFormOptions) {
  const { draft, getDraft, setSettingsFromUser, toggleCreationMode } = useRoleDraft(
    initialSettings,
    names,
  );
  const { settings } = draft;
  const mode = getRoleEditorMode(settings);
  const isChanged = isDirty(draft);
  const [agreedToTerms, setAgreedToTerms] = useState(false);

  useCopyEditedBackgroundsToForm(initialSettings.id, setSettingsFromUser);
  const avatarPicker = useAvatarPicker((avatar) =>
    setSettingsFromUser((now) => ({ ...now, avatar })),
  );

  const { roleModal, closeRoleModal, reviewRole } = useRoleReview({
    initialSettings,
    needOptimize: isReviewedOnOpen,
    isCreate,
    setSettingsFromUser,
  });
  const { save, step, GroupAvatarAuditComponent } = useSaveRole({
    getDraft,
    isCreate,
    agreedToTerms,
    getAvatarCheck: avatarPicker.getRunningCheck,
    reviewRole,
  });
  useLeaveEditor({
    roleId: initialSettings.id,
    role,
    isCreate,
    isChanged,
    saveStep: step,
    save,
  });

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
    isLockedBySaving: isRoleEditorLockedBySaving(step),
    GroupAvatarAuditComponent,
  };
}
