import { atom } from 'jotai';
import type { ApiEnvironment } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { atomStore, configAtom, createAtomResetOnSignOut, useAtomValue } from '@/core/state';
import { toast } from '@/platform/toast';
import { logAndShowError } from './runAndShowErrors';
import type { PromptEvaluationCase } from './cases/PromptEvaluationCase';
import {
  shareReport,
  writePromptEvaluationReport,
  type PromptEvaluationFile,
} from './report/evaluationFiles';
import {
  getInitialProgress,
  runPromptEvaluationCases,
  type PromptEvaluationProgress,
} from './run/runPromptEvaluationCases';

/**
 * A sign-out must not reset this atom, because a second evaluation could then start before the
 * first one has ended.
 */
const progressAtom = atom<PromptEvaluationProgress | undefined>(undefined);
const lastReportAtom = createAtomResetOnSignOut<PromptEvaluationFile | undefined>(undefined);

export const isPromptEvaluationRunning = (): boolean => atomStore.get(progressAtom) !== undefined;
export const useIsPromptEvaluationRunning = (): boolean => useAtomValue(progressAtom) !== undefined;
export const usePromptEvaluationProgress = () => useAtomValue(progressAtom);
export const useLastPromptEvaluationReport = () => useAtomValue(lastReportAtom);

/**
 * Stops when the user signs out, because the user's account pays for the requests. Never rejects:
 * shows errors to the user.
 */
export async function evaluateAndShareReport(
  cases: PromptEvaluationCase[],
  environment: ApiEnvironment,
): Promise<void> {
  if (isPromptEvaluationRunning()) return;
  const signal = getSessionSignal();
  const setProgress = (progress?: PromptEvaluationProgress) =>
    atomStore.set(progressAtom, progress);
  setProgress(getInitialProgress(cases));
  try {
    const config = atomStore.get(configAtom);
    const report = await runPromptEvaluationCases(cases, config, environment, setProgress);
    const file = await rejectIfAborted(signal, writePromptEvaluationReport(report));
    // Browsers may block a download that the user has not started with a press. So keep the report,
    // and show a button that downloads it.
    atomStore.set(lastReportAtom, file);
    const { formatInvalidCount } = report.summary;
    if (formatInvalidCount > 0) toast(`報告已生成，${formatInvalidCount} 次格式／請求失敗`);
    else toast.success('評測完成，報告已生成');
    await shareReport(file, '報告已生成，但自動下載失敗：');
  } catch (error) {
    if (signal.aborted) return;
    logAndShowError({ log: 'Failed to run Prompt evaluation:', toast: '評測失敗：' }, error);
  } finally {
    setProgress(undefined);
  }
}
