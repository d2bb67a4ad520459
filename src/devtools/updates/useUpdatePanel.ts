import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { writeWaiting } from '@/core/state';
import {
  ensureHotUpdaterInitialized,
  HOT_UPDATER_UPDATE_STRATEGY,
  HotUpdateRetryLimitError,
  updateBundleWithCrashLimit,
} from '@/core/updates';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { updateClient, updateTools, type AvailableUpdate } from '@/platform/updates';
import { findChannelBlocker, readRuntimeInfo, type RuntimeInfo } from './runtimeInfo';
import type { UpdateStatus } from './updateStatus';
import { whyUpdatesAreOff } from './whyUpdatesAreOff';

export interface FoundUpdate {
  update: AvailableUpdate;
  /** It was looked for on a channel that the app does not follow yet. */
  channel?: string;
}

async function askServer(channel?: string): Promise<AvailableUpdate | null> {
  const errors: unknown[] = [];
  const update = await updateClient.checkForUpdate({
    strategy: HOT_UPDATER_UPDATE_STRATEGY,
    requestHeaders: {},
    channel,
    onError: (error) => errors.push(error),
  });
  if (errors.length > 0) throw errors[0];
  return update;
}

function startClient(): { info?: RuntimeInfo; error?: unknown } {
  try {
    ensureHotUpdaterInitialized();
    return whyUpdatesAreOff() ? {} : { info: readRuntimeInfo() };
  } catch (error) {
    logger.error('[Updates]', error);
    return { error };
  }
}

function reload(): Promise<void> {
  writeWaiting();
  return updateClient.reload();
}

/** Drives the updates by hand. */
export function useUpdatePanel() {
  const { t } = useTranslation();
  const explain = (error: unknown): string => {
    if (error instanceof HotUpdateRetryLimitError) {
      return t('该热更新已启动失败3次，已停止重试，请等待新版本');
    }
    return error instanceof Error ? error.message : String(error);
  };

  const [start] = useState(startClient);
  const [status, setStatus] = useState<UpdateStatus>(start.error ? 'error' : 'idle');
  const [errorText, setErrorText] = useState(start.error ? explain(start.error) : '');
  const [found, setFound] = useState<FoundUpdate>();
  const [info, setInfo] = useState(start.info);

  const note = (error: unknown) => {
    logger.error('[Updates]', error);
    setErrorText(explain(error));
  };
  const refresh = () => {
    try {
      setInfo(readRuntimeInfo());
    } catch (error) {
      note(error);
    }
  };
  const run = async (next: UpdateStatus, failure: string, work: () => Promise<void>) => {
    setStatus(next);
    setErrorText('');
    try {
      await work();
    } catch (error) {
      note(error);
      setStatus('error');
      toast.error(failure);
    }
  };

  const find = async (channel?: string): Promise<FoundUpdate | undefined> => {
    setFound(undefined);
    const update = await askServer(channel).finally(refresh);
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
    await reload();
  };
  const fail = (text: string, message = text) => {
    setErrorText(text);
    setStatus('error');
    toast.error(message);
  };

  const check = (channel?: string) =>
    run('checking', '检测更新失败', async () => {
      const result = await find(channel);
      if (!result) return;
      setStatus('updateAvailable');
      const kind = result.update.shouldForceUpdate ? '发现强制更新' : '发现可用更新';
      toast(channel ? `发现 ${channel} channel 更新` : kind);
    });

  return {
    status,
    errorText,
    found,
    info,
    refresh,
    check,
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
    download: () =>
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
    restart: () => run('reloading', '重启失败', reload),
    /** Answers the cohort that holds now. */
    applyCohort(wanted: string): string {
      try {
        updateTools.setCohort(wanted);
        refresh();
        setErrorText('');
        toast(`Cohort 已更新为 ${updateClient.getCohort()}`);
      } catch (error) {
        note(error);
        toast.error('更新 cohort 失败');
      }
      return updateClient.getCohort();
    },
    resetChannel() {
      setErrorText('');
      showAlert('重置 channel', '确定后将重置 channel 并重启应用', [
        { text: '取消', style: 'cancel' },
        {
          text: '确定重启',
          onPress: () =>
            void run('reloading', '重置 channel 失败', async () => {
              const isChanged = updateTools.resetChannel();
              refresh();
              if (isChanged) return reload();
              setStatus('ready');
              toast('当前已经是默认 channel');
            }),
        },
      ]);
    },
  };
}

export type UpdatePanel = ReturnType<typeof useUpdatePanel>;
