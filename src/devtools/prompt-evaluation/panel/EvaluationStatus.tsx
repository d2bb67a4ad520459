import { ValueTile } from '../../parts/ValueTile';
import { useLastPromptEvaluationReport, usePromptEvaluationProgress } from '../evaluationRun';
import { shareReport } from '../report/evaluationFiles';

export function EvaluationStatus() {
  const progress = usePromptEvaluationProgress();
  const report = useLastPromptEvaluationReport();
  return (
    <>
      {progress ? (
        <ValueTile
          label={`${progress.caseName} · 第 ${progress.iteration} 次`}
          value={`${progress.completed}/${progress.total || '…'}`}
        />
      ) : null}
      {report ? (
        <ValueTile
          label="最近報告 · 點擊再次下載"
          value={report.fileName}
          lines={2}
          onPress={() => void shareReport(report, '下載失敗：')}
        />
      ) : null}
    </>
  );
}
