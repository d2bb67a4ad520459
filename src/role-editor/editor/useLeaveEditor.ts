import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs, useAndroidBackButton, useAskBeforeDiscardingChanges } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { useLeaveIfEditingBlocked } from './useLeaveIfEditingBlocked';
import {
  hasServerAcceptedRole,
  isRoleEditorLockedBySaving,
  type RoleSaveStep,
} from './useSaveRole';

interface LeaveEditorOptions {
  roleId: string;
  /** The stored role. Undefined while a role is being created. */
  role: Contact | undefined;
  isCreate: boolean;
  isChanged: boolean;
  saveStep: RoleSaveStep;
  save: () => Promise<void>;
}

/**
 * Handles all ways to leave the role editor:
 * - The user goes back. If there are unsaved changes, a dialog asks whether to save or discard them.
 * - The role was saved.
 * - The role can no longer be edited.
 */
export function useLeaveEditor({
  roleId,
  role,
  isCreate,
  isChanged,
  saveStep,
  save,
}: LeaveEditorOptions): void {
  const { t } = useTranslation();
  const isSaved = saveStep === 'saved';
  const leaveWithoutAsking = useAskBeforeDiscardingChanges({
    hasChanges: isChanged && !isSaved,
    isSaving: isRoleEditorLockedBySaving(saveStep),
    save,
    title: isCreate ? t('未保存的创建') : undefined,
    message: isCreate ? t('您有未保存的创建，是否保存？') : undefined,
    discardText: isCreate ? t('放弃创建') : undefined,
  });
  // If a link has opened this screen, there is no previous screen, and Android's back button would
  // close the app. Open the tabs instead.
  useAndroidBackButton(goBackOrToTabs);

  // Close the editor if `role` can no longer be edited. Do not check this after the server has
  // accepted the user's changes: the server may then block the role for a review, but the editor
  // must stay open until the save is complete.
  useLeaveIfEditingBlocked(hasServerAcceptedRole(saveStep) ? undefined : role, leaveWithoutAsking);

  const { leaveAfterSave } = useStableCallbacks({
    leaveAfterSave: () => {
      if (isCreate) void openChat(roleId, { replacesScreen: true });
      else leaveWithoutAsking();
    },
  });
  // If another screen covers the editor, leave when the user returns.
  useFocusEffect(
    useCallback(() => {
      if (isSaved) leaveAfterSave();
    }, [isSaved, leaveAfterSave]),
  );

  // End the session that groups events in analytics.
  useEffect(() => () => sensorTrack.clearSessionId(), []);
}
