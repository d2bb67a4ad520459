import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { openChat } from '@/roles/openChat';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

interface LeaveAfterSaveOptions {
  isSaved: boolean;
  /** The id of a role that the editor has created. Undefined if the editor changes a stored role. */
  newRoleId: string | undefined;
  /** Goes back to the previous screen. */
  leave: () => void;
}

/**
 * Leaves the editor when the role is saved. A new role's chat opens in its place. If another screen
 * covers the editor, waits until the user returns.
 */
export function useLeaveAfterSave({ isSaved, newRoleId, leave }: LeaveAfterSaveOptions): void {
  const { leaveAfterSave } = useStableCallbacks({
    leaveAfterSave: () => {
      if (newRoleId) void openChat(newRoleId, { replacesScreen: true });
      else leave();
    },
  });
  useFocusEffect(
    useCallback(() => {
      if (isSaved) leaveAfterSave();
    }, [isSaved, leaveAfterSave]),
  );
}
