import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { HotUpdateRetryLimitError } from '@/core/updates';
import { toast } from '@/platform/toast';
import type { UpdateStatus } from './updateStatus';

function getErrorText(error: unknown): string {
  if (error instanceof HotUpdateRetryLimitError) {
    return i18n.t('该热更新已启动失败3次，已停止重试，请等待新版本');
  }
  return error instanceof Error ? error.message : String(error);
}

/** Holds the current step of the update process and the last error. */
export function useUpdateStatus(initialError?: unknown) {
  const [status, setStatus] = useState<UpdateStatus>(initialError ? 'error' : 'idle');
  const [errorText, setErrorText] = useState(initialError ? getErrorText(initialError) : '');

  /** Logs an error and shows it in the panel. Does not change the status. */
  const showError = (error: unknown) => {
    logger.error('[Updates]', error);
    setErrorText(getErrorText(error));
  };
  /** Sets the status to "error", and shows a text in the panel and in a toast. */
  const fail = (text: string, toastText = text) => {
    setErrorText(text);
    setStatus('error');
    toast.error(toastText);
  };
  /** Sets the status and runs a task. If the task fails, changes the status to "error". */
  const run = async (nextStatus: UpdateStatus, failureText: string, task: () => Promise<void>) => {
    setStatus(nextStatus);
    setErrorText('');
    try {
      await task();
    } catch (error) {
      showError(error);
      setStatus('error');
      toast.error(failureText);
    }
  };

  return {
    status,
    setStatus,
    errorText,
    clearError: () => setErrorText(''),
    showError,
    fail,
    run,
  };
}
