import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { runInBackground } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTaskStarter, type StartedScreenTask } from '@/ui/kit';
import { deleteGroupOnServerAndDevice } from '../records/deleteGroupOnServerAndDevice';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { clearGroupHistory } from './clearGroupHistory';
import { DismissGroupConfirmModal, GroupActionConfirmModal } from './DismissGroupConfirmModal';

/**
 * Asks for confirmation before running `work`. The dialog stays open, with disabled buttons, until
 * the work has ended. `operation` names the work in error reports.
 */
function useTaskWithConfirmation(
  operation: string,
  work: (screen: StartedScreenTask) => Promise<void>,
) {
  const [isAsking, setIsAsking] = useState(false);
  const { isBusy, run } = useExclusiveTask();
  const startScreenTask = useScreenTaskStarter();

  const workAndClose = async () => {
    try {
      await work(startScreenTask());
    } finally {
      setIsAsking(false);
    }
  };
  return {
    ask: () => setIsAsking(true),
    /** Props for `GroupActionConfirmModal`. */
    dialog: {
      visible: isAsking,
      isBusy,
      onConfirm: () => runInBackground(run(workAndClose), { module: 'group', operation }),
      onClose: () => {
        if (!isBusy) setIsAsking(false);
      },
    },
  };
}

/**
 * Returns functions that clear the group's history and delete the group, and the dialogs in which
 * they first ask for confirmation. Shows failures to the user.
 */
export function useClearHistoryOrDeleteGroup(groupId: string, track: (event: string) => void) {
  const { t } = useTranslation();
  const clearing = useTaskWithConfirmation('clearHistory', async ({ isStillCurrent }) => {
    track('clear_chat_history');
    const isCleared = await clearGroupHistory(groupId);
    if (!isCleared) return;
    toast.success(t('清空聊天记录成功'));
    if (isStillCurrent()) goBackOrToTabs();
  });
  const deletion = useTaskWithConfirmation('deleteGroup', async ({ isStillCurrent }) => {
    track('remove_chat_group');
    const isDeleted = await deleteGroupOnServerAndDevice(groupId);
    if (!isDeleted) return;
    toast.success(t('解散成功'));
    // The screen below this one shows the deleted group, so close that screen, too.
    if (isStillCurrent()) router.dismissTo('/(tabs)');
  });
  return {
    clearHistory: clearing.ask,
    deleteGroup: deletion.ask,
    dialogs: (
      <>
        <DismissGroupConfirmModal {...deletion.dialog} />
        <GroupActionConfirmModal
          {...clearing.dialog}
          title={t('确定要清空聊天记录？')}
          message={t('清空后，群内聊天记录将消失，\n且无法恢复。')}
        />
      </>
    ),
  };
}
