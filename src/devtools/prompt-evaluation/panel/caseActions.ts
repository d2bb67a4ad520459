import { pickDocument } from '@/platform/documents';
import { files } from '@/platform/files';
import { toast } from '@/platform/toast';
import { confirm } from '../../parts/confirm';
import { parsePromptEvaluationCasesJson } from '../cases/casesJson';
import { copyPromptEvaluationCase, replaceOrAddPromptEvaluationCase } from '../cases/editCases';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { changeStoredTestCases } from '../cases/storedCases';
import { getErrorText } from '../getErrorText';
import { shareFile, writePromptEvaluationCases } from '../report/evaluationFiles';
import { runAndShowErrors } from '../runAndShowErrors';

/*
 * What the buttons of the panel do. No function rejects or throws. All errors are shown in a toast,
 * except those of `saveEditedTestCase`, which the editor shows.
 */

const IMPORT_ERROR = { log: 'Failed to import Prompt evaluation cases:', toast: '匯入失敗：' };
const EXPORT_ERROR = { log: 'Failed to export Prompt evaluation cases:', toast: '匯出失敗：' };
const STORAGE_ERROR = { log: 'Failed to store Prompt evaluation cases:', toast: '儲存失敗：' };

const FILE_TYPES = ['application/json', 'text/json', 'text/plain'];

/** Replaces all test cases with the cases from a file that the user picks. */
export const importTestCases = (): Promise<void> =>
  runAndShowErrors(IMPORT_ERROR, async () => {
    const file = await pickDocument(FILE_TYPES);
    if (!file) return;
    const json = await files.readText(file.uri);
    const cases = parsePromptEvaluationCasesJson(json);
    const message = `將以檔案中的 ${cases.length} 個測試集取代目前資料。`;
    const isConfirmed = await confirm({ title: '匯入測試集', message, confirmText: '匯入' });
    if (!isConfirmed) return;
    changeStoredTestCases(() => cases);
    toast.success('測試集已匯入');
  });

export const exportTestCases = (cases: PromptEvaluationCase[]): Promise<void> =>
  runAndShowErrors(EXPORT_ERROR, async () => {
    const file = await writePromptEvaluationCases(cases);
    await shareFile(file, 'application/json');
  });

export const duplicateTestCase = (original: PromptEvaluationCase): Promise<void> =>
  runAndShowErrors(STORAGE_ERROR, () => {
    changeStoredTestCases((cases) => [...cases, copyPromptEvaluationCase(original)]);
    toast.success('已複製測試集');
  });

export const removeTestCase = ({ id, name }: PromptEvaluationCase): Promise<void> =>
  runAndShowErrors(STORAGE_ERROR, async () => {
    const isConfirmed = await confirm({
      title: '刪除測試集',
      message: `確定刪除「${name}」？`,
      confirmText: '刪除',
      isDestructive: true,
    });
    if (isConfirmed) changeStoredTestCases((cases) => cases.filter((other) => other.id !== id));
  });

/**
 * Saves an edited test case. Overwrites the case with the id `openedId`, or adds a new case if
 * there is none. If this fails, for example because the JSON is invalid, returns the error text.
 */
export function saveEditedTestCase(json: string, openedId: string): string | undefined {
  try {
    changeStoredTestCases((cases) => replaceOrAddPromptEvaluationCase(cases, json, openedId));
  } catch (error) {
    return getErrorText(error);
  }
  toast.success('測試集已儲存');
  return undefined;
}
