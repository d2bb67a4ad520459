import { useState } from 'react';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import { HotUpdateRetryLimitError } from '@/core/updates';
import { toast } from '@/platform/toast';
import type { UpdateStatus } from './updateStatus';

function explain(error: unknown): string {
  if (error instanceof HotUpdateRetryLimitError) {
    return i18n.t('该热更新已启动失败3次，已停止重试，请等待新版本');
  }
  return error instanceof Error ? error.message : String(error);
}

/** How far an update is, and what went wrong with it. */
export function usePanelStatus(startError?: unknown) {
  const [status, setStatus] = useState<UpdateStatus>(startError ? 'error' : 'idle');
  const [errorText, setErrorText] = useState(startError ? explain(startError) : '');

  const note = (error: unknown) => {
    logger.error('[Updates]', error);
    setErrorText(explain(error));
  };
  return {
    status,
    setStatus,
    errorText,
    clearError: () => setErrorText(''),
    /** For a failure that stops nothing. */
    note,
    fail(text: string, told = text) {
      setErrorText(text);
      setStatus('error');
      toast.error(told);
    },
    async run(next: UpdateStatus, told: string, work: () => Promise<void>) {
      setStatus(next);
      setErrorText('');
      try {
        await work();
      } catch (error) {
        note(error);
        setStatus('error');
        toast.error(told);
      }
    },
  };
}
