import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { ensureHotUpdaterInitialized, HotUpdateRetryLimitError } from '@/core/updates';
import { toast } from '@/platform/toast';
import type { AvailableUpdate } from '@/platform/updates';
import { getUpdatesUnavailableReason, readRuntimeInfo, type AppRuntimeInfo } from './runtimeInfo';
import type { AppUpdateStatus } from './updateStatus';

export interface FoundUpdate {
  update: AvailableUpdate;
  /** The channel of the update. Undefined for the channel of the running app. */
  channel?: string;
}

interface AppUpdateState {
  status: AppUpdateStatus;
  /** The text of the last error, or "". */
  errorText: string;
  /** Undefined if this build cannot receive updates, or if the information cannot be read. */
  info?: AppRuntimeInfo;
  /** The last update that was found. Kept after the installation, so that the panel shows it. */
  found?: FoundUpdate;
}

/** An error whose message `runTask` shows in the toast, instead of `failureText`. */
export class ErrorWithToastText extends Error {}

function logAndGetErrorText(error: unknown): string {
  logger.error('[Updates]', error);
  if (error instanceof HotUpdateRetryLimitError) {
    return i18n.t('该热更新已启动失败3次，已停止重试，请等待新版本');
  }
  return error instanceof Error ? error.message : String(error);
}

/** Starts the update client if it is not running yet, and reads the information about the app. */
function startUpdateClient(): AppUpdateState {
  ensureHotUpdaterInitialized();
  if (getUpdatesUnavailableReason()) return { status: 'idle', errorText: '' };
  try {
    return { status: 'idle', errorText: '', info: readRuntimeInfo() };
  } catch (error) {
    return { status: 'error', errorText: logAndGetErrorText(error) };
  }
}

/** Holds the state of the update panel. The returned functions never reject or throw. */
export function useAppUpdateState() {
  // React may call `startUpdateClient` more than once, but only the first call starts the client.
  const [state, setState] = useState(startUpdateClient);
  const changeState = (changes: Partial<AppUpdateState>): void =>
    setState((previous) => ({ ...previous, ...changes }));

  /** Logs an error and shows it in the panel. Does not change the status. */
  const showError = (error: unknown): void => changeState({ errorText: logAndGetErrorText(error) });

  const refreshInfo = (): void => {
    try {
      changeState({ info: readRuntimeInfo() });
    } catch (error) {
      showError(error);
    }
  };

  /**
   * Runs a task, which sets the status itself. If the task rejects, shows the error in the panel and
   * `failureText` in a toast.
   */
  const runTask = async (failureText: string, task: () => Promise<void>): Promise<void> => {
    changeState({ errorText: '' });
    try {
      await task();
    } catch (error) {
      showError(error);
      changeState({ status: 'error' });
      toast.error(error instanceof ErrorWithToastText ? error.message : failureText);
    }
  };

  return { state, changeState, showError, refreshInfo, runTask };
}
