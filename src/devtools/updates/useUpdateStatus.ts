import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { HotUpdateRetryLimitError } from '@/core/updates';
import { toast } from '@/platform/toast';
import type { AppUpdateStatus } from './updateStatus';

function getErrorText(error: unknown): string {
  if (error instanceof HotUpdateRetryLimitError) {
    return i18n.t('该热更新已启动失败3次，已停止重试，请等待新版本');
  }
  return error instanceof Error ? error.message : String(error);
}

export type AppUpdateStatusWithSetters = ReturnType<typeof useUpdateStatus>;

/**
 * A step of the update process. Resolves to the status that the panel shows afterwards. A step that
 * fails can call `showFailure` with an error text, and resolve to "error".
 */
type UpdateTask = () => Promise<AppUpdateStatus>;

/** Holds the status of the update and the last error, for all cards of the panel. */
export function useUpdateStatus(initialError?: unknown) {
  const [status, setStatus] = useState<AppUpdateStatus>(initialError ? 'error' : 'idle');
  const [errorText, setErrorText] = useState(initialError ? getErrorText(initialError) : '');

  /** Logs an error and shows it in the panel. Does not change the status. */
  const showErrorDetails = (error: unknown) => {
    logger.error('[Updates]', error);
    setErrorText(getErrorText(error));
  };

  /**
   * Runs a task, and shows its status in the panel: `firstStatus` during the task, and then the
   * status to which the task resolves. If the task rejects, shows the error in the panel and
   * `failureText` in a toast. Never rejects.
   */
  const runTask = async (
    firstStatus: AppUpdateStatus,
    failureText: string,
    task: UpdateTask,
  ): Promise<void> => {
    setStatus(firstStatus);
    setErrorText('');
    try {
      const lastStatus = await task();
      setStatus(lastStatus);
    } catch (error) {
      showErrorDetails(error);
      setStatus('error');
      toast.error(failureText);
    }
  };

  return {
    status,
    errorText,
    showStep: setStatus,
    clearError: () => setErrorText(''),
    showErrorDetails,
    /** Shows an error in the panel and in a toast. */
    showFailure: (text: string, toastText = text): void => {
      setErrorText(text);
      setStatus('error');
      toast.error(toastText);
    },
    runTask,
  };
}
