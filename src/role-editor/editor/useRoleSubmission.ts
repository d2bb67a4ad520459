import { useGroupAvatarRefresh } from '@/chat';
import { logger } from '@/core/diagnostics';
import type { Contact } from '@/model';
import { useRoleReview } from '../review/useRoleReview';
import { isDirty } from '../rules';
import { useLeaveEditor } from './useLeaveEditor';
import type { RoleDraftState } from './useRoleDraft';
import { LOCKED_SAVE_STEPS, useSaveRole } from './useSaveRole';

/**
 * Returns a function that updates an edited role in its groups. The function draws new avatars of
 * the groups with `GroupAvatarAuditComponent`, which the caller must render.
 */
function useUpdateRoleInGroups() {
  const {
    refreshGroupAvatarsForContact,
    refreshGroupMembersForContact,
    GroupAvatarAuditComponent,
  } = useGroupAvatarRefresh();

  /** Never rejects. */
  const updateGroups = async (saved: Contact, baseline: Contact): Promise<void> => {
    if (saved.avatar === baseline.avatar) {
      if (saved.name !== baseline.name) refreshGroupMembersForContact(saved);
      return;
    }
    try {
      await refreshGroupAvatarsForContact(saved);
    } catch (error) {
      logger.warning('[group] refresh group avatars after role update failed', error);
    }
  };
  return { updateGroups, GroupAvatarAuditComponent };
}

interface RoleSubmissionOptions {
  form: RoleDraftState;
  /** The stored role. Undefined while a role is being created. */
  role: Contact | undefined;
  /** If set, the role's texts are reviewed as soon as the form opens. */
  needOptimize?: string;
  agreedToTerms: boolean;
  /** Resolves when a new avatar has been checked. Undefined if no check is running. */
  avatarCheck: Promise<void> | undefined;
}

/**
 * Reviews and saves the edited role, and closes the editor. The caller must render
 * `GroupAvatarAuditComponent`.
 */
export function useRoleSubmission({
  form: { draftAtom, draft, initialSettings, isCreate, setSettingsFromUser },
  role,
  needOptimize,
  agreedToTerms,
  avatarCheck,
}: RoleSubmissionOptions) {
  const { roleModal, closeRoleModal, reviewRole } = useRoleReview({
    initialSettings,
    needOptimize,
    isCreate,
    setSettingsFromUser,
  });
  const { updateGroups, GroupAvatarAuditComponent } = useUpdateRoleInGroups();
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
    GroupAvatarAuditComponent,
  };
}
