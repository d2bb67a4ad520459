import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import type { Contact } from '@/model';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs, useAndroidBackButton, useUnsavedChanges } from '@/ui/kit';
import { useLeaveIfEditingBlocked } from './useLeaveIfEditingBlocked';
import { LOCKED_SAVE_STEPS, type RoleSaveStep } from './useSaveRole';

interface LeaveEditorOptions {
  /** The id of the role that is being edited or created. */
  roleId: string;
  /** The stored role. Undefined while a role is being created. */
  role: Contact | undefined;
  isCreate: boolean;
  isChanged: boolean;
  saveStep: RoleSaveStep;
  save: () => Promise<void>;
}

/**
 * Closes the editor when the user goes back, after a save, or if the role can no longer be edited.
 * Returns the handler of the header's back button, which asks about unsaved changes.
 *
 * Ends the tracking session when the user discards the changes, or leaves with the header's button
 * without changes. A successful save ends the session itself. If the editor closes for another
 * reason, the session continues.
 */
export function useLeaveEditor({
  roleId,
  role,
  isCreate,
  isChanged,
  saveStep,
  save,
}: LeaveEditorOptions): () => void {
  const { t } = useTranslation();
  const isLocked = LOCKED_SAVE_STEPS.includes(saveStep);
  const isSaved = saveStep === 'saved';
  const isAccepted = isSaved || saveStep === 'accepted';
  const hasChanges = isChanged && !isSaved;
  const endTracking = () => sensorTrack.clearSessionId();
  const leaveWithoutAsking = useUnsavedChanges({
    hasChanges,
    isSaving: isLocked,
    save,
    discard: endTracking,
    title: isCreate ? t('未保存的创建') : undefined,
    message: isCreate ? t('您有未保存的创建，是否保存？') : undefined,
    discardText: isCreate ? t('放弃创建') : undefined,
  });
  // Android's back button discards the changes without asking, as in the other forms of the app.
  // During a save, use the normal navigation instead, which `useUnsavedChanges` prevents.
  useAndroidBackButton(isLocked ? goBackOrToTabs : leaveWithoutAsking);

  // After a save, the server may review the role, which then cannot be edited. Do not close the
  // editor for this reason before the save is complete.
  useLeaveIfEditingBlocked(isAccepted ? undefined : role, leaveWithoutAsking);

  useFocusEffect(
    useCallback(() => {
      if (!isSaved) return;
      if (isCreate) void openChat(roleId, { replacesScreen: true });
      else leaveWithoutAsking();
    }, [isSaved, roleId, isCreate, leaveWithoutAsking]),
  );

  return () => {
    if (!hasChanges) endTracking();
    // If there are changes, `useUnsavedChanges` interrupts this navigation and asks the user.
    goBackOrToTabs();
  };
}
