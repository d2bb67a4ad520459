import { useEffect, useEffectEvent } from 'react';
import { useGroupAvatarRefresh } from '@/chat';
import type { Contact } from '@/model';
import { FullScreenLoading } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { RoleReviewModal } from '../review/RoleReviewModal';
import { useRoleReview } from '../review/useRoleReview';
import { getRoleEditorMode, hasRequired, isDirty, stripHints } from '../rules';
import type { RoleDraft, RoleSettingsUpdater } from './roleDraft';
import { SaveBar } from './SaveBar';
import { isFormLockedBySaving, type SaveRoleOptions } from './saveRole';
import { useLeaveRoleEditor } from './useLeaveRoleEditor';
import { useSaveRole } from './useSaveRole';

interface SaveRoleControlsProps extends Omit<SaveRoleOptions, 'reviewRole' | 'groupUpdates'> {
  draft: RoleDraft;
  setSettingsFromUser: (update: RoleSettingsUpdater) => void;
  /** The stored role, which may change while the form is open. Missing for a new role. */
  storedRole?: Contact;
  /**
   * Whether the server checks the role's texts as soon as the form opens, so that the user sees
   * what to change.
   */
  isReviewedOnOpen: boolean;
}

/**
 * The save button of the role editor, the sheet of the server's review, and the loading screen that
 * covers the form during a save. Leaves the editor after the save.
 */
export function SaveRoleControls({
  draft,
  setSettingsFromUser,
  storedRole,
  isReviewedOnOpen,
  ...form
}: SaveRoleControlsProps) {
  const { isCreate, agreedToTerms } = form;
  const { settings } = draft;
  const isChanged = isDirty(draft);
  const creationMode = getRoleEditorMode(settings);
  const isComplete = hasRequired({ settings, creationMode, isCreate, agreedToTerms });

  const { roleModal, closeRoleModal, reviewRole } = useRoleReview({
    isCreate,
    // Remove the words from the current settings, not from the settings that were reviewed. The
    // form may have changed since the review began, for example because of a new avatar.
    removeWordsFromForm: (words) => setSettingsFromUser((now) => stripHints(now, words)),
  });
  const reviewOpenedRole = useEffectEvent(() => {
    if (isReviewedOnOpen) void reviewRole(settings);
  });
  useEffect(() => {
    reviewOpenedRole();
  }, []);

  const { GroupAvatarAuditComponent, ...groupUpdates } = useGroupAvatarRefresh();
  const { save, step } = useSaveRole({ ...form, reviewRole, groupUpdates });
  useLeaveRoleEditor({
    roleId: settings.id,
    isCreate,
    storedRole,
    isChanged,
    saveStep: step,
    save,
  });
  // Each keystroke renders this component. `SaveBar` is memoized, so it needs a stable callback.
  const { startSaving } = useStableCallbacks({ startSaving: () => void save() });

  return (
    <>
      <SaveBar
        isIncomplete={!isComplete}
        disabled={isComplete && !isChanged}
        onPress={startSaving}
      />
      <FullScreenLoading visible={isFormLockedBySaving(step)} />
      <RoleReviewModal params={roleModal} onClose={closeRoleModal} />
      {/* Draws the avatars of the role's groups after a save. Always invisible. */}
      <GroupAvatarAuditComponent />
    </>
  );
}
