import { files } from '@/platform/files';
import { serializePromptEvaluationCases } from '../cases/casesJson';
import type { PromptEvaluationCase } from '../cases/PromptEvaluationCase';
import { runAndShowErrors } from '../runAndShowErrors';
import { buildPromptEvaluationReportHtml } from './buildPromptEvaluationReportHtml';
import type { PromptEvaluationReport } from './PromptEvaluationReport';

export interface PromptEvaluationFile {
  fileName: string;
  uri: string;
}

async function ensureReportDirectory(): Promise<string> {
  if (!files.documentsDirectory) throw new Error('裝置文件目錄不可用');
  const directory = `${files.documentsDirectory}prompt-evaluations/`;
  await files.makeDirectory(directory);
  return directory;
}

/** Returns the current time in a format for file names, such as "2025-03-04_05-06-07-089". */
const getTimestamp = (): string =>
  new Date().toISOString().replace(/[:.]/g, '-').replace('T', '_').replace('Z', '');

async function writeFile(fileName: string, text: string): Promise<PromptEvaluationFile> {
  const directory = await ensureReportDirectory();
  const uri = directory + fileName;
  await files.writeText(uri, text);
  return { fileName, uri };
}

export const writePromptEvaluationReport = (report: PromptEvaluationReport) =>
  writeFile(
    `prompt-eval-${report.environment}-${getTimestamp()}.html`,
    buildPromptEvaluationReportHtml(report),
  );

export const writePromptEvaluationCases = (cases: PromptEvaluationCase[]) =>
  writeFile(`prompt-eval-cases-${getTimestamp()}.json`, serializePromptEvaluationCases(cases));

/**
 * Opens the system's share dialog for a file. In browsers, downloads the file. Rejects with a
 * message for the user if the device cannot share files.
 */
export async function shareFile(
  { fileName, uri }: PromptEvaluationFile,
  mimeType: string,
): Promise<void> {
  const canShare = await files.canExport();
  if (!canShare) throw new Error('此裝置不支援檔案分享');
  await files.export(uri, { mimeType, title: fileName });
}

/**
 * Opens the share dialog for a report. Never rejects: shows errors to the user, after `failureText`.
 */
export const shareReport = (file: PromptEvaluationFile, failureText: string): Promise<void> =>
  runAndShowErrors({ log: 'Failed to share the report:', toast: failureText }, () =>
    shareFile(file, 'text/html'),
  );
