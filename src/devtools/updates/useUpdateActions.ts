import { useState } from 'react';
import { findUpdate, restartWithUpdate, updateBundleWithCrashLimit } from '@/core/updates';
import { toast } from '@/platform/toast';
import type { AvailableUpdate } from '@/platform/updates';
import type { UpdateStatus } from './updateStatus';
import type { UpdateStatusControl } from './useUpdateStatus';

export interface FoundUpdate {
  update: AvailableUpdate;
  /** The channel of the update. Undefined for the channel of the running app. */
  channel?: string;
}

/**
 * Returns functions that find and install updates. They never reject, but show their errors in the
 * panel. `refreshInfo` reads the information about the running app again.
 *
 * Each function passes a task to `run`. The task returns the next status for the panel. To show an
 * error text, the task returns `fail(text)`.
 */
export function useUpdateActions(
  { showStep, fail, run }: UpdateStatusControl,
  refreshInfo: () => void,
) {
  const [found, setFound] = useState<FoundUpdate>();

  /**
   * Looks for an update, and shows it in the panel. If there is none, shows a toast and resolves to
   * undefined. Rejects if the search fails.
   */
  const findAndShow = async (channel?: string): Promise<FoundUpdate | undefined> => {
    setFound(undefined);
    const { update, errors } = await findUpdate({ channel }).finally(refreshInfo);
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

  const restartNow = async (message: string): Promise<UpdateStatus> => {
    showStep('reloading');
    toast(message);
    await restartWithUpdate();
    return 'reloading';
  };

  return {
    found,

    check: (channel?: string) =>
      run('checking', '检测更新失败', async () => {
        const result = await findAndShow(channel);
        if (!result) return 'upToDate';
        const foundText = result.update.shouldForceUpdate ? '发现强制更新' : '发现可用更新';
        toast(channel ? `发现 ${channel} channel 更新` : foundText);
        return 'updateAvailable';
      }),

    /** Installs the newest update from another channel, and restarts the app. */
    switchTo: (channel: string) =>
      run('checking', '切换 channel 失败', async () => {
        const result = await findAndShow(channel);
        if (!result) return 'upToDate';
        const isInstalled = await install(result);
        if (!isInstalled) return fail(`${channel} channel 更新包下载失败`, '切换 channel 失败');
        return restartNow(`已安装 ${channel} channel 更新，正在重启`);
      }),

    /**
     * Installs the latest update that was found. Restarts the app only if the update is forced or
     * from another channel.
     */
    downloadFound: async () => {
      if (!found) return;
      await run('downloading', '下载更新失败', async () => {
        const isInstalled = await install(found);
        if (!isInstalled) return fail('更新包下载失败');
        if (found.channel) return restartNow(`${found.channel} channel 已下载，正在重启`);
        if (found.update.shouldForceUpdate) return restartNow('强制更新已下载，正在重启');
        toast('更新已下载，重启后生效');
        return 'ready';
      });
    },

    restart: () =>
      run('reloading', '重启失败', async () => {
        await restartWithUpdate();
        return 'reloading';
      }),
  };
}
