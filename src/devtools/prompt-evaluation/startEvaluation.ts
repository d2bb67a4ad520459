import type { ApiEnvironment } from '@/core/api';
import { showAlert } from '@/platform/alert';
import { confirm } from '../parts/confirm';
import type { PromptEvaluationCase } from './cases/PromptEvaluationCase';
import { isPromptEvaluationRunning, evaluateAndShareReport } from './evaluationRun';
import { countRuns } from './run/runPromptEvaluationCases';

/** Asks the user to confirm runs that may be expensive. Resolves to whether the runs may start. */
async function confirmCost(
  runCount: number,
  environment: ApiEnvironment,
  isBatch: boolean,
): Promise<boolean> {
  if (environment === 'prod') {
    const message = `本次會在正式環境執行 ${runCount} 次，可能產生模型費用。`;
    return confirm({ title: '即將呼叫 prod', message, confirmText: '繼續執行' });
  }
  if (isBatch) {
    const message = `將在 ${environment} 環境串行執行 ${runCount} 次。`;
    return confirm({ title: '執行全部測試集', message, confirmText: '開始執行' });
  }
  return true;
}

/**
 * Runs the test cases, after a confirmation if this may be expensive. `isBatch` says whether the
 * user has chosen to run all cases instead of just one.
 */
export async function startEvaluation(
  cases: PromptEvaluationCase[],
  environment: ApiEnvironment,
  { isBatch }: { isBatch: boolean },
): Promise<void> {
  if (cases.length === 0 || isPromptEvaluationRunning()) return;
  if (environment === 'prod' && isBatch) {
    showAlert('不可在 prod 批次執行', '請先將 API ENV 切換到 test 或 beta。');
    return;
  }
  const isConfirmed = await confirmCost(countRuns(cases), environment, isBatch);
  // If another evaluation has started in the meantime, `evaluateAndShareReport` does nothing.
  if (isConfirmed) await evaluateAndShareReport(cases, environment);
}
