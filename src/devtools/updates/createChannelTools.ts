import { restartWithUpdate } from '@/core/updates';
import { toast } from '@/platform/toast';
import { updateClient, updateTools } from '@/platform/updates';
import { confirm } from '../parts/confirm';
import { findChannelBlocker, type UpdateRuntimeInfo } from './runtimeInfo';
import type { UpdateStatusControl } from './useUpdateStatus';

/**
 * Returns functions that change from which channel and cohort the app gets its updates. They never
 * reject or throw, but show their errors in the panel. `refreshInfo` reads `info` again.
 */
export function createChannelTools(
  { clearError, showError, fail, run }: UpdateStatusControl,
  info: UpdateRuntimeInfo | undefined,
  refreshInfo: () => void,
) {
  return {
    /**
     * Sets the cohort, and returns the text to show in the field: the new cohort, or the user's
     * input if it is invalid.
     */
    applyCohort: (input: string): string => {
      try {
        updateTools.setCohort(input);
        const cohort = updateClient.getCohort();
        clearError();
        refreshInfo();
        toast(`Cohort 已更新为 ${cohort}`);
        return cohort;
      } catch (error) {
        showError(error);
        toast.error('更新 cohort 失败');
        return input;
      }
    },

    /** Returns to the default channel and restarts the app, after the user has confirmed this. */
    resetChannel: async () => {
      clearError();
      const isConfirmed = await confirm(
        '重置 channel',
        '确定后将重置 channel 并重启应用',
        '确定重启',
      );
      if (!isConfirmed) return;
      await run('reloading', '重置 channel 失败', async () => {
        const hasChanged = updateTools.resetChannel();
        refreshInfo();
        if (hasChanged) {
          await restartWithUpdate();
          return 'reloading';
        }
        toast('当前已经是默认 channel');
        return 'ready';
      });
    },

    /**
     * If the app cannot switch to the channel now, shows the reason and returns true. Otherwise
     * returns false.
     */
    showChannelBlocker: (channel: string): boolean => {
      const blocker = findChannelBlocker(channel, info);
      if (blocker) fail(blocker);
      return blocker !== undefined;
    },
  };
}
