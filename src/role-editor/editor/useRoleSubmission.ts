import type { Contact } from '@/model';
import { useRoleReview } from '../review/useRoleReview';
import { isDirty } from '../rules';
import { useLeaveEditor } from './useLeaveEditor';
import type { RoleDraftState } from './useRoleDraft';
import { LOCKED_SAVE_STEPS, useSaveRole } from './useSaveRole';

interface RoleSubmissionOptions {
  form: RoleDraftState;
  /** The stored role. Undefined while a role is being created. */
  role: Contact | undefined;
  /** Any text, such as "true", starts a review of the role's texts when the form opens. */
  needOptimize?: string;
  agreedToTerms: boolean;
  /** Resolves when a new avatar has been checked. Undefined if no check is running. */
  avatarCheck: Promise<void> | undefined;
  /** Updates the group chats that contain the edited role. Never rejects. */
  updateGroups: (saved: Contact, baseline: Contact) => Promise<void>;
}

/** Reviews and saves the edited role, and closes the editor. */
export function useRoleSubmission({
  form: { draftAtom, draft, initialSettings, isCreate, setSettingsFromUser },
  role,
  needOptimize,
  agreedToTerms,
  avatarCheck,
  updateGroups,
}: RoleSubmissionOptions) {
  const { roleModal, closeRoleModal, reviewRole } = useRoleReview({
    initialSettings,
    needOptimize,
    isCreate,
    setSettingsFromUser,
  });
  const { save, step } = useSaveRole({
    draftAtom,
    isCreate,
    agreedToTerms,
    avatarCheck,
    reviewRole,
    updateGroups,
  });
  const pressBack = useLeaveEditor({
    roleId: initialSettings.id,
    role,
    isCreate,
    isChanged: isDirty(draft),
    saveStep: step,
    save,
  });
  return {
    save,
    isLocked: LOCKED_SAVE_STEPS.includes(step),
    pressBack,
    roleModal,
    closeRoleModal,
  };
}
