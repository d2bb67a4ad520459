import type { ApiEnvironment } from '@/core/api';
import { APP_CONFIG } from '@/core/app';
import { getSessionSignal } from '@/core/events';
import type { ChatConfig } from '@/model';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import type { PromptEvaluationReport, PromptEvaluationRun } from '../report/PromptEvaluationReport';
import { runEvaluationCaseOnce } from './runEvaluationCaseOnce';

export interface PromptEvaluationProgress {
  /** The number of completed runs. */
  completed: number;
  total: number;
  /**
   * The name of the case that was run last. Before the first run has ended, the name of the first
   * case.
   */
  caseName: string;
  /**
   * Each case runs several times. This is the number of the latest run of the case `caseName`,
   * starting at 1.
   */
  iteration: number;
}

export const countRuns = (cases: PromptEvaluationCase[]): number =>
  cases.reduce((sum, { settings }) => sum + settings.repeat, 0);

export const getInitialProgress = (cases: PromptEvaluationCase[]): PromptEvaluationProgress => ({
  completed: 0,
  total: countRuns(cases),
  caseName: cases[0]?.name ?? '',
  iteration: 1,
});

const summarizeRuns = (
  cases: PromptEvaluationReport['cases'],
): PromptEvaluationReport['summary'] => {
  const runs = cases.flatMap((testCase) => testCase.runs);
  const formatValidCount = runs.filter(({ formatValid }) => formatValid).length;
  return {
    caseCount: cases.length,
    runCount: runs.length,
    formatValidCount,
    formatInvalidCount: runs.length - formatValidCount,
  };
};

/**
 * Runs test cases one after another, and resolves to a report, which includes failed runs. Rejects
 * only if the user signs out, because the user's account pays for the requests.
 */
export async function runPromptEvaluationCases(
  cases: PromptEvaluationCase[],
  config: Pick<ChatConfig, 'routingKey'>,
  environment: ApiEnvironment,
  onProgress?: (progress: PromptEvaluationProgress) => void,
): Promise<PromptEvaluationReport> {
  const signal = getSessionSignal();
  const startedAt = new Date().toISOString();
  const total = countRuns(cases);
  const results: PromptEvaluationReport['cases'] = [];
  let completed = 0;

  for (const testCase of cases) {
    const { id: caseId, name: caseName, settings } = testCase;
    const runs: PromptEvaluationRun[] = [];
    for (let iteration = 1; iteration <= settings.repeat; iteration += 1) {
      runs.push(await runEvaluationCaseOnce(testCase, iteration, config, signal));
      completed += 1;
      onProgress?.({ completed, total, caseName, iteration });
    }
    results.push({ caseId, caseName, caseSnapshot: testCase, runs });
  }

  return {
    version: 1,
    environment,
    appVersion: APP_CONFIG.version,
    startedAt,
    completedAt: new Date().toISOString(),
    summary: summarizeRuns(results),
    cases: results,
  };
}
