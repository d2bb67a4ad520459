import { files } from '@/platform/files';
import { createPromptEvaluationCase } from '../cases/createPromptEvaluationCase';
import { buildPromptEvaluationReportHtml } from './buildPromptEvaluationReportHtml';
import { writePromptEvaluationReport } from './evaluationFiles';
import type { PromptEvaluationReport, PromptEvaluationRun } from './PromptEvaluationReport';

const run: PromptEvaluationRun = {
  iteration: 1,
  startedAt: '',
  durationMs: 12,
  formatValid: false,
  repairUsed: false,
};

const createReport = (runs: PromptEvaluationRun[], maliciousText = ''): PromptEvaluationReport => ({
  version: 1,
  environment: 'beta',
  appVersion: `1.0${maliciousText}`,
  startedAt: 'start',
  completedAt: 'end',
  summary: { caseCount: 1, runCount: 1, formatValidCount: 0, formatInvalidCount: 1 },
  cases: [
    {
      caseId: `id${maliciousText}`,
      caseName: `name${maliciousText}`,
      caseSnapshot: { ...createPromptEvaluationCase(), description: `words${maliciousText}` },
      runs,
    },
  ],
});

const parse = (report: PromptEvaluationReport) =>
  new DOMParser().parseFromString(buildPromptEvaluationReportHtml(report), 'text/html');

it('escapes all texts in the report', () => {
  const maliciousText = `</pre></h2><script>alert("1")</script> & '&lt;'`;
  const request = { messages: [], routingKey: maliciousText, systemPrompt: maliciousText };
  const texts = {
    error: maliciousText,
    rawResponse: maliciousText,
    repairedResponse: maliciousText,
  };
  const page = parse(
    createReport([{ ...run, ...texts, repairUsed: true, request }], maliciousText),
  );

  expect(page.querySelector('script')).toBeNull();
  expect(page.querySelector('h2')!.textContent).toBe(`name${maliciousText} id${maliciousText}`);
  expect(page.querySelector('.error')!.textContent).toBe(maliciousText);
  const blocks = Array.from(page.querySelectorAll('article pre')).map((block) => block.textContent);
  expect(blocks[0]).toBe(JSON.stringify(request, null, 2));
  expect(blocks.slice(1)).toEqual([maliciousText, '', maliciousText, '']);
});

it('shows the result and the errors of each run', () => {
  const repairFields = { rawValidationError: 'raw', repairUsed: true, repairedResponse: '[]' };
  const page = parse(
    createReport([
      { ...run, error: 'gave up' },
      { ...run, ...repairFields, formatValid: true },
    ]),
  );
  const articles = Array.from(page.querySelectorAll('article')).map((article) => ({
    heading: article.querySelector('h3')!.textContent,
    errors: Array.from(article.querySelectorAll('.error')).map((error) => error.textContent),
    open: Array.from(article.querySelectorAll('details[open] summary')).map(
      (title) => title.textContent,
    ),
    closed: Array.from(article.querySelectorAll('details:not([open]) summary')).map(
      (title) => title.textContent,
    ),
  }));
  const open = ['實際請求', '原始輸出'];
  expect(articles).toEqual([
    {
      heading: '第 1 次 · 格式／請求失敗 · 12 ms',
      errors: ['gave up'],
      open,
      closed: ['原始解析結果', '最終解析結果'],
    },
    {
      heading: '第 1 次 · 格式有效 · 12 ms',
      errors: ['原始輸出：raw'],
      open,
      closed: ['原始解析結果', '修復後輸出', '最終解析結果'],
    },
  ]);
});

it('names the file after the environment and the current time', async () => {
  jest.useFakeTimers({ now: Date.UTC(2025, 2, 4, 5, 6, 7, 89) });
  const write = jest.spyOn(files, 'writeText').mockResolvedValue();
  const fileName = 'prompt-eval-beta-2025-03-04_05-06-07-089.html';
  const uri = `${files.documentsDirectory}prompt-evaluations/${fileName}`;
  await expect(writePromptEvaluationReport(createReport([]))).resolves.toEqual({ fileName, uri });
  expect(write).toHaveBeenCalledWith(uri, expect.stringMatching(/^<!doctype html>/));
  jest.useRealTimers();
});
