import { restartWithUpdate } from '@/core/updates';
import { toast } from '@/platform/toast';
import { appUpdateDebugTools, appUpdater } from '@/platform/updates';
import { confirm } from '../parts/confirm';
import { getUpdateChannelSwitchProblem, type AppRuntimeInfo } from './runtimeInfo';
import type { AppUpdateStatusWithSetters } from './useUpdateStatus';

/**
 * Returns functions that choose which app updates this device gets, by channel and by cohort (a
 * group of devices). The functions never reject or throw: they show their errors in the panel.
 * `refreshInfo` updates `info` after a change.
 */
export function createFunctionsToSwitchUpdateChannel(
  { clearError, showErrorDetails, showFailure, runTask }: AppUpdateStatusWithSetters,
  info: AppRuntimeInfo | undefined,
  refreshInfo: () => void,
) {
  return {
    /**
     * Sets the cohort, a group of devices that get the same updates. Returns the stored cohort, or
     * undefined if the input is invalid.
     */
    applyCohort: (input: string): string | undefined => {
      try {
        appUpdateDebugTools.setCohort(input);
        const cohort = appUpdater.getCohort();
        clearError();
        refreshInfo();
        toast(`Cohort 已更新为 ${cohort}`);
        return cohort;
      } catch (error) {
        showErrorDetails(error);
        toast.error('更新 cohort 失败');
        return undefined;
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
      await runTask('reloading', '重置 channel 失败', async () => {
        const hasChanged = appUpdateDebugTools.resetChannel();
        refreshInfo();
        if (hasChanged) {
          await restartWithUpdate();
          return 'reloading';
        }
        toast('当前已经是默认 channel');
        return 'ready';
      });
    },

    canSwitchOrShowReason: (channel: string): boolean => {
      const problem = getUpdateChannelSwitchProblem(channel, info);
      if (problem) showFailure(problem);
      return problem === undefined;
    },
  };
}
