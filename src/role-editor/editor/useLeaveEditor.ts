import { useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { queryClient, queryKeys } from '@/core/query';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { isRoleEditBlocked, pickBotRuntimeFields, resolveBotDetailId } from '@/roles/contacts';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs, useAndroidBackButton, useUnsavedChanges } from '@/ui/kit';
import type { RoleSaveStep } from './useSaveRole';

/** Returns the state of a bot from the query cache, without a request. */
const readCachedBotState = (botId?: string): Partial<Contact> => {
  const bot = botId ? queryClient.getQueryData<Contact>([queryKeys.botDetail, botId]) : undefined;
  return pickBotRuntimeFields(bot ?? {});
};

function isEditBlocked(role: Contact): boolean {
  const detailId = resolveBotDetailId(role);
  const sourceState = detailId === role.serverId ? {} : readCachedBotState(detailId);
  return isRoleEditBlocked({ ...role, ...sourceState, ...readCachedBotState(role.serverId) });
}

/**
 * Leaves the editor, at most once, if the role was deleted or may no longer be edited. Waits while
 * another screen covers the editor, because leaving would close that screen instead.
 */
function useLeaveIfBlocked(role: Contact | undefined, leave: () => void): void {
  const { t } = useTranslation();
  const hasLeft = useRef(false);

  useFocusEffect(
    useCallback(() => {
      if (!role || hasLeft.current) return;
      const leaveWithToast = (message: string, id: string) => {
        hasLeft.current = true;
        toast(message, { id });
        leave();
      };
      if (role.sourceDeleted) leaveWithToast(t('该角色已删除'), 'role-deleted');
      else if (isEditBlocked(role))
        leaveWithToast(t('该角色正在审核中，无法修改'), 'role-edit-blocked');
    }, [role, leave, t]),
  );
}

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
 * Closes the editor when the user goes back, after a save, or if the role may no longer be edited.
 * Returns the handler of the back button.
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
  const isSaving = saveStep === 'waiting' || saveStep === 'accepted';
  const isSaved = saveStep === 'saved';
  const hasChanges = isChanged && !isSaved;
  const discard = () => sensorTrack.clearSessionId();
  const leave = useUnsavedChanges({
    hasChanges,
    isSaving,
    save,
    discard,
    title: isCreate ? t('未保存的创建') : undefined,
    message: isCreate ? t('您有未保存的创建，是否保存？') : undefined,
    discardText: isCreate ? t('放弃创建') : undefined,
  });
  // Android's back button calls `leave`, which does not ask about unsaved changes. During a save,
  // the button navigates normally, so that `useUnsavedChanges` can keep the screen open.
  useAndroidBackButton(isSaving ? goBackOrToTabs : leave);

  // After the server has accepted the save, ignore that the role can no longer be edited: the save
  // itself may have started a review.
  const isAccepted = saveStep === 'accepted' || isSaved;
  useLeaveIfBlocked(isAccepted ? undefined : role, leave);

  useFocusEffect(
    useCallback(() => {
      if (!isSaved) return;
      if (isCreate) void openChat(roleId, { replacesScreen: true });
      else leave();
    }, [isSaved, roleId, isCreate, leave]),
  );

  return () => {
    if (!hasChanges) discard();
    goBackOrToTabs();
  };
}
