import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { addCachedReviewStatus, isRoleEditBlocked } from '@/roles/contacts';
import { openChat } from '@/roles/openChat';
import { askToSaveChanges, goBackOrToTabs, useAndroidBackButton, useLeaveGuard } from '@/ui/kit';
import { isFormLockedBySaving, type RoleSaveStep } from './saveRole';

function getEditingBlockReason(role: Contact): 'deleted' | 'inReview' | undefined {
  if (role.sourceDeleted) return 'deleted';
  return isRoleEditBlocked(addCachedReviewStatus(role)) ? 'inReview' : undefined;
}

const EDITING_BLOCKED_TOASTS = {
  deleted: { text: '该角色已删除', id: 'role-deleted' },
  inReview: { text: '该角色正在审核中，无法修改', id: 'role-edit-blocked' },
};

interface LeaveRoleEditorOptions {
  roleId: string;
  isCreate: boolean;
  /** The stored role, which may change while the editor is open. Missing for a new role. */
  storedRole?: Contact;
  isChanged: boolean;
  saveStep: RoleSaveStep;
  save: () => Promise<void>;
}

/**
 * Leaves the editor after a save, or if the role was deleted or may no longer be edited. If another
 * screen covers the editor, waits until the user returns, because leaving would close that screen.
 * Users who leave with unsaved changes are asked whether to save or discard them.
 */
export function useLeaveRoleEditor({
  roleId,
  isCreate,
  storedRole,
  isChanged,
  saveStep,
  save,
}: LeaveRoleEditorOptions): void {
  const { t } = useTranslation();
  const isSaved = saveStep === 'saved';
  const isLocked = isFormLockedBySaving(saveStep);

  // If a link has opened the editor, there is no previous screen, and Android's back button would
  // close the app. Open the tabs instead. The app asks about unsaved changes in this case, too.
  useAndroidBackButton(goBackOrToTabs);
  const leave = useLeaveGuard(isLocked || (isChanged && !isSaved), (discardChanges) => {
    if (isLocked) {
      toast(t('正在保存...'), { id: 'saving' });
      return;
    }
    askToSaveChanges({
      save,
      leave: discardChanges,
      title: isCreate ? t('未保存的创建') : undefined,
      message: isCreate ? t('您有未保存的创建，是否保存？') : undefined,
      discardText: isCreate ? t('放弃创建') : undefined,
    });
  });

  useFocusEffect(
    useCallback(() => {
      if (!isSaved) return;
      if (isCreate) void openChat(roleId, { replacesScreen: true });
      else leave();
    }, [isSaved, isCreate, roleId, leave]),
  );

  // After the server has accepted the user's changes, it may block the role for a review. The
  // editor must then stay open until the save is complete.
  const isAcceptedByServer = saveStep === 'accepted' || isSaved;
  const hasLeft = useRef(false);
  useFocusEffect(
    useCallback(() => {
      if (!storedRole || isAcceptedByServer || hasLeft.current) return;
      const reason = getEditingBlockReason(storedRole);
      if (!reason) return;
      hasLeft.current = true;
      const { text, id } = EDITING_BLOCKED_TOASTS[reason];
      toast(t(text), { id });
      leave();
    }, [storedRole, isAcceptedByServer, leave, t]),
  );

  // End the session that groups events in analytics.
  useEffect(() => () => sensorTrack.clearSessionId(), []);
}
