import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import {
  ensureHotUpdaterInitialized,
  findUpdate,
  restartWithUpdate,
  updateBundleWithCrashLimit,
} from '@/core/updates';
import { toast } from '@/platform/toast';
import { updateClient, updateTools, type AvailableUpdate } from '@/platform/updates';
import { confirm } from '../parts/confirm';
import {
  findChannelBlocker,
  findUnavailableReason,
  readRuntimeInfo,
  type UpdateRuntimeInfo,
} from './runtimeInfo';
import { useUpdateStatus } from './useUpdateStatus';

export interface FoundUpdate {
  update: AvailableUpdate;
  /** The channel of the update. Undefined for the channel of the running app. */
  channel?: string;
}

/**
 * Starts the update client, and returns information about the running app or an error. Returns
 * neither if this build does not support updates.
 */
function initializeUpdateClient(): { info?: UpdateRuntimeInfo; error?: unknown } {
  ensureHotUpdaterInitialized();
  if (findUnavailableReason()) return {};
  try {
    return { info: readRuntimeInfo() };
  } catch (error) {
    logger.error('[Updates]', error);
    return { error };
  }
}

/**
 * Returns the state of the update panel, and a function for each of its buttons. The functions
 * never reject: they show their errors in the panel.
 */
export function useUpdatePanel() {
  const [start] = useState(initializeUpdateClient);
  const panelStatus = useUpdateStatus(start.error);
  const { status, setStatus, errorText, clearError, showError, fail, run } = panelStatus;
  const [info, setInfo] = useState(start.info);
  const [found, setFound] = useState<FoundUpdate>();
  const download = updateTools.useDownload();

  const refresh = () => {
    try {
      setInfo(readRuntimeInfo());
    } catch (error) {
      showError(error);
    }
  };

  /**
   * Looks for an update. If there is none, shows a message and resolves to undefined. Rejects if
   * the request fails. Call this only within `run`, which shows the error.
   */
  const find = async (channel?: string): Promise<FoundUpdate | undefined> => {
    setFound(undefined);
    const { update, errors } = await findUpdate({ channel }).finally(refresh);
    if (errors.length > 0) throw errors[0];
    if (!update) {
      setStatus('upToDate');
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
    setStatus('downloading');
    return updateBundleWithCrashLimit(update).finally(refresh);
  };
  const restartNow = async (message: string) => {
    setStatus('reloading');
    toast(message);
    await restartWithUpdate();
  };

  const check = (channel?: string) =>
    run('checking', '检测更新失败', async () => {
      const result = await find(channel);
      if (!result) return;
      setStatus('updateAvailable');
      const foundText = result.update.shouldForceUpdate ? '发现强制更新' : '发现可用更新';
      toast(channel ? `发现 ${channel} channel 更新` : foundText);
    });

  /** Installs the newest update from another channel, and restarts the app. */
  const switchTo = (channel: string) =>
    run('checking', '切换 channel 失败', async () => {
      const result = await find(channel);
      if (!result) return;
      const isInstalled = await install(result);
      if (isInstalled) await restartNow(`已安装 ${channel} channel 更新，正在重启`);
      else fail(`${channel} channel 更新包下载失败`, '切换 channel 失败');
    });

  /**
   * Installs the latest update that was found. Restarts the app only if the update is forced or
   * from another channel.
   */
  const downloadFound = () =>
    run('downloading', '下载更新失败', async () => {
      if (!found) return;
      const isInstalled = await install(found);
      if (!isInstalled) {
        fail('更新包下载失败');
      } else if (found.channel) {
        await restartNow(`${found.channel} channel 已下载，正在重启`);
      } else if (found.update.shouldForceUpdate) {
        await restartNow('强制更新已下载，正在重启');
      } else {
        setStatus('ready');
        toast('更新已下载，重启后生效');
      }
    });

  /**
   * Sets the cohort, and returns the text to show in the field: the new cohort, or the user's input
   * if it is invalid.
   */
  const applyCohort = (input: string): string => {
    try {
      updateTools.setCohort(input);
      const cohort = updateClient.getCohort();
      clearError();
      refresh();
      toast(`Cohort 已更新为 ${cohort}`);
      return cohort;
    } catch (error) {
      showError(error);
      toast.error('更新 cohort 失败');
      return input;
    }
  };

  const resetChannel = async () => {
    clearError();
    const isConfirmed = await confirm(
      '重置 channel',
      '确定后将重置 channel 并重启应用',
      '确定重启',
    );
    if (!isConfirmed) return;
    await run('reloading', '重置 channel 失败', async () => {
      const hasChanged = updateTools.resetChannel();
      refresh();
      if (hasChanged) {
        await restartWithUpdate();
      } else {
        setStatus('ready');
        toast('当前已经是默认 channel');
      }
    });
  };

  /**
   * If the app cannot switch to the channel now, shows the reason. Returns whether this was the
   * case.
   */
  const showChannelBlocker = (channel: string): boolean => {
    const blocker = findChannelBlocker(channel, info);
    if (blocker) fail(blocker);
    return blocker !== undefined;
  };

  const unavailableReason = findUnavailableReason();
  const isEnabled = !unavailableReason;
  const isBusy = status === 'checking' || status === 'downloading' || status === 'reloading';
  const hasDownloadableUpdate = !!found && (status === 'updateAvailable' || status === 'error');
  return {
    status,
    errorText,
    found,
    info,
    download,
    unavailableReason,
    isEnabled,
    canCheck: isEnabled && !isBusy,
    canDownload: isEnabled && hasDownloadableUpdate,
    canRestart: isEnabled && (status === 'ready' || download.isDownloaded),
    refresh,
    check,
    switchTo,
    downloadFound,
    restart: () => run('reloading', '重启失败', restartWithUpdate),
    applyCohort,
    resetChannel,
    showChannelBlocker,
  };
}

export type UpdatePanel = ReturnType<typeof useUpdatePanel>;
