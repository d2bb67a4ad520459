import { useState } from 'react';
import { findBundleUpdate, restartWithUpdate, updateBundleWithCrashLimit } from '@/core/updates';
import { toast } from '@/platform/toast';
import type { AvailableUpdate } from '@/platform/updates';
import type { AppUpdateStatus } from './updateStatus';
import type { AppUpdateStatusWithSetters } from './useUpdateStatus';

export interface FoundUpdate {
  update: AvailableUpdate;
  /** The channel of the update. Undefined for the channel of the running app. */
  channel?: string;
}

/**
 * Returns functions that find and install updates. The functions never reject: they show their
 * errors in the panel. `refreshInfo` reads the information about the running app again.
 */
export function useAppUpdateActions(
  { showStep, showFailure, runTask }: AppUpdateStatusWithSetters,
  refreshInfo: () => void,
) {
  /**
   * The last update that was found. Stays after the installation, so that the panel still shows it.
   * The panel then disables the button that installs it.
   */
  const [found, setFound] = useState<FoundUpdate>();

  /**
   * Looks for an update, and shows it in the panel. If there is none, shows a toast and resolves to
   * undefined. Rejects if the search fails.
   */
  const findAndShow = async (channel?: string): Promise<FoundUpdate | undefined> => {
    setFound(undefined);
    const { update, errors } = await findBundleUpdate({ channel }).finally(refreshInfo);
    if (errors.length > 0) throw errors[0];
    if (!update) {
      toast(channel ? `${channel} 没有可用更新，channel 不会变化` : '当前已是最新版本');
      return undefined;
    }
    const result = { update, channel };
    setFound(result);
    return result;
  };

  /**
   * Installs an update, which takes effect at the next start. Resolves to whether the update was
   * installed.
   */
  const install = async ({ update }: FoundUpdate): Promise<boolean> => {
    showStep('downloading');
    return updateBundleWithCrashLimit(update).finally(refreshInfo);
  };

  const restartNow = async (message: string): Promise<AppUpdateStatus> => {
    showStep('reloading');
    toast(message);
    await restartWithUpdate();
    return 'reloading';
  };

  return {
    found,

    check: (channel?: string) =>
      runTask('checking', '检测更新失败', async () => {
        const result = await findAndShow(channel);
        if (!result) return 'upToDate';
        const foundText = result.update.shouldForceUpdate ? '发现强制更新' : '发现可用更新';
        toast(channel ? `发现 ${channel} channel 更新` : foundText);
        return 'updateAvailable';
      }),

    /** Installs the newest update from another channel, and restarts the app. */
    switchTo: (channel: string) =>
      runTask('checking', '切换 channel 失败', async () => {
        const result = await findAndShow(channel);
        if (!result) return 'upToDate';
        const isInstalled = await install(result);
        if (!isInstalled) {
          showFailure(`${channel} channel 更新包下载失败`, '切换 channel 失败');
          return 'error';
        }
        return restartNow(`已安装 ${channel} channel 更新，正在重启`);
      }),

    /**
     * Downloads the update that was found. The app uses the update after its next start, and
     * restarts immediately if the update is forced or from another update channel.
     */
    downloadFound: async () => {
      if (!found) return;
      await runTask('downloading', '下载更新失败', async () => {
        const isInstalled = await install(found);
        if (!isInstalled) {
          showFailure('更新包下载失败');
          return 'error';
        }
        if (found.channel) return restartNow(`${found.channel} channel 已下载，正在重启`);
        if (found.update.shouldForceUpdate) return restartNow('强制更新已下载，正在重启');
        toast('更新已下载，重启后生效');
        return 'ready';
      });
    },

    restart: () =>
      runTask('reloading', '重启失败', async () => {
        await restartWithUpdate();
        return 'reloading';
      }),
  };
}
