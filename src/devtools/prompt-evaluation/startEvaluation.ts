import type { ApiEnvironment } from '@/core/api';
import { showAlert } from '@/platform/alert';
import { confirm } from '../parts/confirm';
import type { PromptEvaluationCase } from './cases/PromptEvaluationCase';
import { evaluate, isEvaluating } from './evaluationRun';
import { countRuns } from './run/runPromptEvaluationCases';

function mayStart(
  total: number,
  environment: ApiEnvironment,
  isBatch: boolean,
): Promise<boolean> | boolean {
  if (environment !== 'prod') {
    const message = `將在 ${environment} 環境串行執行 ${total} 次。`;
    return !isBatch || confirm('執行全部測試集', message, '開始執行');
  }
  if (!isBatch) {
    const message = `本次會在正式環境執行 ${total} 次，可能產生模型費用。`;
    return confirm('即將呼叫 prod', message, '繼續執行');
  }
  showAlert('不可在 prod 批次執行', '請先將 API ENV 切換到 test 或 beta。');
  return false;
}

/** Runs the cases, after a question where that costs more than a try. */
export async function startEvaluation(
  cases: PromptEvaluationCase[],
  environment: ApiEnvironment,
  isBatch: boolean,
): Promise<void> {
  if (cases.length === 0 || isEvaluating()) return;
  const isAgreed = await mayStart(countRuns(cases), environment, isBatch);
  // Another run may have begun while the question stood.
  if (isAgreed && !isEvaluating()) await evaluate(cases, environment);
}
