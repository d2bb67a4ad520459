import { pickDocument } from '@/platform/documents';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { confirm } from '../../parts/confirm';
import { runAndShowErrors } from '../runAndShowErrors';
import { parsePromptEvaluationCasesJson } from '../cases/casesJson';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { shareFile, writePromptEvaluationCases } from '../report/evaluationFiles';

const FILE_TYPES = ['application/json', 'text/json', 'text/plain'];

/** Replaces all test cases with the cases from a file that the user picks. */
export const importCases = (replaceAll: (cases: PromptEvaluationCase[]) => void): Promise<void> =>
  runAndShowErrors('Failed to import Prompt evaluation cases:', '匯入失敗：', async () => {
    const file = await pickDocument(FILE_TYPES);
    if (!file) return;
    const json = await files.readText(file.uri);
    const cases = parsePromptEvaluationCasesJson(json);
    const message = `將以檔案中的 ${cases.length} 個測試集取代目前資料。`;
    const isConfirmed = await confirm('匯入測試集', message, '匯入');
    if (!isConfirmed) return;
    replaceAll(cases);
    toast.success('測試集已匯入');
  });

export const exportCases = (cases: PromptEvaluationCase[]): Promise<void> =>
  runAndShowErrors('Failed to export Prompt evaluation cases:', '匯出失敗：', async () => {
    const file = await writePromptEvaluationCases(cases);
    await shareFile(file, 'application/json');
  });
