import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { useExclusiveTask } from '../useExclusiveTask';
import { askToSaveChanges } from './askToSaveChanges';
import { useLeaveGuard } from './useLeaveGuard';
import { useScreenTaskStarter } from './useScreenTaskStarter';

interface SaveAndLeaveOptions {
  hasChanges: boolean;
  /**
   * Saves the changes. Resolves to whether they are saved, so that the screen can close. Must show
   * its own errors and never reject.
   */
  save: () => Promise<boolean>;
  /** Called when the screen has closed after a save. */
  onClosed?: () => void;
  /** Asks a user who leaves with unsaved changes what to do. */
  ask?: (choices: { save: () => unknown; leave: () => void }) => void;
}

/**
 * For a screen with a form: `saveAndLeave` saves the form, and closes the screen if the user is
 * still there. A user who leaves with unsaved changes is asked whether to save them.
 */
export function useSaveAndLeave({
  hasChanges,
  save,
  onClosed,
  ask = askToSaveChanges,
}: SaveAndLeaveOptions) {
  const startSaving = useScreenTaskStarter();
  const { isBusy: isSaving, run } = useExclusiveTask();

  const saveAndCall = (leave: () => void): Promise<void> =>
    run(async () => {
      const { isStillCurrent } = startSaving();
      const isSaved = await save();
      if (!isSaved || !isStillCurrent()) return;
      leave();
      onClosed?.();
    });

  const leaveWithoutAsking = useLeaveGuard(isSaving || hasChanges, (leave) => {
    if (isSaving) toast(i18n.t('正在保存...'), { id: 'saving' });
    else ask({ save: () => saveAndCall(leave), leave });
  });

  return { isSaving, saveAndLeave: () => saveAndCall(leaveWithoutAsking) };
}
