import { atom } from 'jotai';
import type { ApiEnvironment } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { accountAtom, configAtom, store, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { attempt, tellFailure } from './attempt';
import type { PromptEvaluationCase } from './cases/PromptEvaluationCase';
import {
  shareFile,
  writePromptEvaluationReport,
  type PromptEvaluationFile,
} from './report/evaluationFiles';
import {
  countRuns,
  runPromptEvaluationCases,
  type PromptEvaluationProgress,
} from './run/runPromptEvaluationCases';

// A run goes on without the screen that it was started on.
const progressAtom = atom<PromptEvaluationProgress | undefined>(undefined);
const lastReportAtom = accountAtom<PromptEvaluationFile | undefined>(undefined);

export const isEvaluating = (): boolean => store.get(progressAtom) !== undefined;
export const useIsEvaluating = (): boolean => useAtomValue(progressAtom) !== undefined;
export const useEvaluationProgress = () => useAtomValue(progressAtom);
export const useLastReport = () => useAtomValue(lastReportAtom);

export const shareReport = (file: PromptEvaluationFile, wordsOfFailure: string): Promise<void> =>
  attempt('Failed to share the report:', wordsOfFailure, () => shareFile(file, 'text/html'));

/** Runs the cases one after the other and hands the user a report. */
export async function evaluate(
  cases: PromptEvaluationCase[],
  environment: ApiEnvironment,
): Promise<void> {
  const signal = getSessionSignal();
  const show = (progress?: PromptEvaluationProgress) => store.set(progressAtom, progress);
  show({ completed: 0, total: countRuns(cases), caseName: cases[0]?.name ?? '', iteration: 1 });
  try {
    const config = store.get(configAtom);
    const report = await runPromptEvaluationCases(cases, config, environment, show);
    const file = await rejectIfAborted(signal, writePromptEvaluationReport(report));
    // A browser may refuse a download that nobody pressed for: then this is the way to it.
    store.set(lastReportAtom, file);
    const { formatInvalidCount } = report.summary;
    if (formatInvalidCount > 0) toast(`報告已生成，${formatInvalidCount} 次格式／請求失敗`);
    else toast.success('評測完成，報告已生成');
    await shareReport(file, '報告已生成，但自動下載失敗：');
  } catch (error) {
    if (signal.aborted) return;
    tellFailure('Failed to run Prompt evaluation:', '評測失敗：', error);
  } finally {
    show();
  }
}
