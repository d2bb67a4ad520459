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
import { findChannelBlocker, readRuntimeInfo, type RuntimeInfo } from './runtimeInfo';
import { usePanelStatus } from './usePanelStatus';
import { whyUpdatesAreOff } from './whyUpdatesAreOff';

export interface FoundUpdate {
  update: AvailableUpdate;
  /** It was looked for on a channel that the app does not follow yet. */
  channel?: string;
}

function startClient(): { info?: RuntimeInfo; error?: unknown } {
  ensureHotUpdaterInitialized();
  if (whyUpdatesAreOff()) return {};
  try {
    return { info: readRuntimeInfo() };
  } catch (error) {
    logger.error('[Updates]', error);
    return { error };
  }
}

/** Drives the updates by hand. */
export function useUpdatePanel() {
  const [start] = useState(startClient);
  const { status, setStatus, errorText, clearError, note, fail, run } = usePanelStatus(start.error);
  const [info, setInfo] = useState(start.info);
  const [found, setFound] = useState<FoundUpdate>();
  const download = updateTools.useDownload();

  const refresh = () => {
    try {
      setInfo(readRuntimeInfo());
    } catch (error) {
      note(error);
    }
  };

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
  const install = async ({ update }: FoundUpdate): Promise<boolean> => {
    setStatus('downloading');
    return updateBundleWithCrashLimit(update).finally(refresh);
  };
  const restart = async (message: string) => {
    setStatus('reloading');
    toast(message);
    await restartWithUpdate();
  };

  const off = whyUpdatesAreOff();
  const isBusy = status === 'checking' || status === 'downloading' || status === 'reloading';
  return {
    status,
    errorText,
    found,
    info,
    download,
    off,
    isEnabled: !off,
    canCheck: !off && !isBusy,
    canDownload: !off && !!found && (status === 'updateAvailable' || status === 'error'),
    canRestart: !off && (status === 'ready' || download.isDownloaded),
    refresh,

    check: (channel?: string) =>
      run('checking', '检测更新失败', async () => {
        const result = await find(channel);
        if (!result) return;
        setStatus('updateAvailable');
        const kind = result.update.shouldForceUpdate ? '发现强制更新' : '发现可用更新';
        toast(channel ? `发现 ${channel} channel 更新` : kind);
      }),
    /** Says what is in the way of another channel, and whether anything is. */
    tellBlocker(channel: string): boolean {
      const blocker = findChannelBlocker(channel, info);
      if (blocker) fail(blocker);
      return !!blocker;
    },
    switchTo: (channel: string) =>
      run('checking', '切换 channel 失败', async () => {
        const result = await find(channel);
        if (!result) return;
        if (await install(result)) await restart(`已安装 ${channel} channel 更新，正在重启`);
        else fail(`${channel} channel 更新包下载失败`, '切换 channel 失败');
      }),
    downloadFound: () =>
      run('downloading', '下载更新失败', async () => {
        if (!found) return;
        const { update, channel } = found;
        if (!(await install(found))) fail('更新包下载失败');
        else if (channel) await restart(`${channel} channel 已下载，正在重启`);
        else if (update.shouldForceUpdate) await restart('强制更新已下载，正在重启');
        else {
          setStatus('ready');
          toast('更新已下载，重启后生效');
        }
      }),
    restart: () => run('reloading', '重启失败', restartWithUpdate),
    /** Answers what the field is to show then. */
    applyCohort(wanted: string): string {
      try {
        updateTools.setCohort(wanted);
        const cohort = updateClient.getCohort();
        clearError();
        refresh();
        toast(`Cohort 已更新为 ${cohort}`);
        return cohort;
      } catch (error) {
        note(error);
        toast.error('更新 cohort 失败');
        return wanted;
      }
    },
    async resetChannel() {
      clearError();
      if (!(await confirm('重置 channel', '确定后将重置 channel 并重启应用', '确定重启'))) return;
      await run('reloading', '重置 channel 失败', async () => {
        const isChanged = updateTools.resetChannel();
        refresh();
        if (isChanged) return restartWithUpdate();
        setStatus('ready');
        toast('当前已经是默认 channel');
      });
    },
  };
}

export type UpdatePanel = ReturnType<typeof useUpdatePanel>;
