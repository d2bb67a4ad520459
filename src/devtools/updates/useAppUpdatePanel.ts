import { findBundleUpdate, restartWithUpdate, updateBundleWithCrashLimit } from '@/core/updates';
import { toast } from '@/platform/toast';
import { appUpdateDebugTools, appUpdater } from '@/platform/updates';
import { confirm } from '../parts/confirm';
import { getUpdateChannelSwitchProblem, getUpdatesUnavailableReason } from './runtimeInfo';
import { ErrorWithToastText, useAppUpdateState, type FoundUpdate } from './useAppUpdateState';

export type AppUpdatePanelState = ReturnType<typeof useAppUpdatePanel>;

/**
 * Returns the state of the update panel, and the functions of its buttons. These functions never
 * reject or throw: they show their errors in the panel.
 */
export function useAppUpdatePanel() {
  const { state, changeState, showError, refreshInfo, runTask } = useAppUpdateState();
  const { status, info, found } = state;
  const download = appUpdateDebugTools.useDownloadProgress();

  /**
   * Looks for an update, by default in the channel of the running app. If there is none, shows a
   * toast and resolves to undefined. Rejects if the search fails.
   */
  const findUpdate = async (channel?: string): Promise<FoundUpdate | undefined> => {
    if (channel !== undefined) {
      const problem = getUpdateChannelSwitchProblem(channel, info);
      if (problem) throw new ErrorWithToastText(problem);
    }
    changeState({ status: 'checking', found: undefined });
    const { update, errors } = await findBundleUpdate({ channel }).finally(refreshInfo);
    // If there are errors, the search has failed, and `update` must not be used.
    if (errors.length > 0) throw errors[0];
    if (!update) {
      changeState({ status: 'upToDate' });
      toast(channel ? `${channel} 没有可用更新，channel 不会变化` : '当前已是最新版本');
      return undefined;
    }
    const result = { update, channel };
    changeState({ status: 'updateAvailable', found: result });
    return result;
  };

  /**
   * Installs an update, which takes effect at the next start. Resolves to false if the download has
   * failed.
   */
  const install = async ({ update }: FoundUpdate): Promise<boolean> => {
    changeState({ status: 'downloading' });
    return updateBundleWithCrashLimit(update).finally(refreshInfo);
  };

  const restart = async (): Promise<void> => {
    changeState({ status: 'reloading' });
    await restartWithUpdate();
  };

  const unavailableReason = getUpdatesUnavailableReason();
  const isEnabled = !unavailableReason;
  const isBusy = status === 'checking' || status === 'downloading' || status === 'reloading';
  // If the installation has failed, the user can try again.
  const canInstall = status === 'updateAvailable' || status === 'error';

  return {
    ...state,
    unavailableReason,
    download,

    isEnabled,
    canCheck: isEnabled && !isBusy,
    canDownload: isEnabled && canInstall && !!found,
    // Allow a restart even during a check for updates, because the check can take a long time.
    canRestart: isEnabled && (status === 'ready' || download.isDownloaded),

    refreshInfo,

    check: (channel?: string) =>
      runTask('检测更新失败', async () => {
        const result = await findUpdate(channel);
        if (!result) return;
        const foundText = result.update.shouldForceUpdate ? '发现强制更新' : '发现可用更新';
        toast(channel ? `发现 ${channel} channel 更新` : foundText);
      }),

    /** Installs the newest update from a channel, and restarts the app. */
    switchTo: (channel: string) =>
      runTask('切换 channel 失败', async () => {
        const result = await findUpdate(channel);
        if (!result) return;
        const isInstalled = await install(result);
        if (!isInstalled) throw new Error(`${channel} channel 更新包下载失败`);
        toast(`已安装 ${channel} channel 更新，正在重启`);
        await restart();
      }),

    /**
     * Installs the update that was found. Restarts the app immediately if the update is forced or
     * from another channel.
     */
    downloadFound: async () => {
      if (!found) return;
      await runTask('下载更新失败', async () => {
        const isInstalled = await install(found);
        if (!isInstalled) throw new ErrorWithToastText('更新包下载失败');
        if (!found.channel && !found.update.shouldForceUpdate) {
          changeState({ status: 'ready' });
          toast('更新已下载，重启后生效');
          return;
        }
        toast(
          found.channel ? `${found.channel} channel 已下载，正在重启` : '强制更新已下载，正在重启',
        );
        await restart();
      });
    },

    restart: () => runTask('重启失败', restart),

    /** Returns to the default channel and restarts the app, after the user has confirmed this. */
    resetChannel: async () => {
      changeState({ errorText: '' });
      const isConfirmed = await confirm({
        title: '重置 channel',
        message: '确定后将重置 channel 并重启应用',
        confirmText: '确定重启',
      });
      if (!isConfirmed) return;
      await runTask('重置 channel 失败', async () => {
        const hasChanged = appUpdateDebugTools.resetChannel();
        refreshInfo();
        if (hasChanged) await restart();
        else toast('当前已经是默认 channel');
      });
    },

    /**
     * Sets the cohort, a group of devices that get the same updates. Returns the stored cohort, or
     * undefined if the input is invalid.
     */
    applyCohort: (input: string): string | undefined => {
      try {
        appUpdateDebugTools.setCohort(input);
        const cohort = appUpdater.getCohort();
        changeState({ errorText: '' });
        refreshInfo();
        toast(`Cohort 已更新为 ${cohort}`);
        return cohort;
      } catch (error) {
        showError(error);
        toast.error('更新 cohort 失败');
        return undefined;
      }
    },
  };
}
