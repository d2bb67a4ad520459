import { buildSafeHtml, type SafeHtml } from './buildSafeHtml';
import type { PromptEvaluationReport, PromptEvaluationRun } from './PromptEvaluationReport';
import { reportStyle } from './reportStyle';

const REVIEW_POINTS = ['人設一致', '正確承接本輪訊息', '語氣與內容自然', 'Action 使用合理'];

const buildTextBlock = (title: string, text?: string, isOpen = false): SafeHtml =>
  buildSafeHtml`<details${isOpen ? buildSafeHtml` open` : ''}><summary>${title}</summary><pre>${text}</pre></details>`;

const buildJsonBlock = (title: string, value: unknown, isOpen?: boolean): SafeHtml =>
  buildTextBlock(title, JSON.stringify(value, null, 2), isOpen);

const REVIEW_BOX_HTML = buildSafeHtml`<div class="review"><h4>人工審核</h4>
${REVIEW_POINTS.map((point) => buildSafeHtml`<label><input type="checkbox"> ${point}</label>`)}
<textarea rows="4" placeholder="審核備註" aria-label="審核備註"></textarea></div>`;

function buildRunHtml(run: PromptEvaluationRun): SafeHtml {
  const errors = [
    run.error,
    run.rawValidationError && `原始輸出：${run.rawValidationError}`,
    run.validationError,
  ].filter(Boolean);
  const verdict = run.formatValid ? '格式有效' : '格式／請求失敗';
  return buildSafeHtml`<article class="${run.formatValid ? 'valid' : 'invalid'}">
<h3>第 ${run.iteration} 次 · ${verdict} · ${run.durationMs} ms</h3>
${errors.map((error) => buildSafeHtml`<p class="error">${error}</p>`)}
${buildJsonBlock('實際請求', run.request, true)}
${buildTextBlock('原始輸出', run.rawResponse, true)}
${buildJsonBlock('原始解析結果', run.rawParsed)}
${run.repairUsed ? buildTextBlock('修復後輸出', run.repairedResponse) : ''}
${buildJsonBlock('最終解析結果', run.parsed)}
${REVIEW_BOX_HTML}
</article>`;
}

const buildCaseHtml = ({
  caseId,
  caseName,
  caseSnapshot,
  runs,
}: PromptEvaluationReport['cases'][number]): SafeHtml => buildSafeHtml`<section>
<h2>${caseName} <small>${caseId}</small></h2>
${caseSnapshot.description ? buildSafeHtml`<p>${caseSnapshot.description}</p>` : ''}
${buildJsonBlock('測試集設定', caseSnapshot)}
${runs.map(buildRunHtml)}
</section>`;

export function buildPromptEvaluationReportHtml(report: PromptEvaluationReport): string {
  const { environment, appVersion, startedAt, completedAt, summary, cases } = report;
  const badges = [
    `環境：${environment}`,
    `App：${appVersion}`,
    `測試集：${summary.caseCount}`,
    `執行：${summary.runCount}`,
    `格式有效：${summary.formatValidCount}`,
    `格式／請求失敗：${summary.formatInvalidCount}`,
  ];
  return buildSafeHtml`<!doctype html>
<html lang="zh-Hant">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>Prompt 效果評測報告</title>
${reportStyle}
</head>
<body>
<header>
<h1>Prompt 效果評測報告</h1>
<p class="time">${startedAt} → ${completedAt}</p>
<ul class="badges">${badges.map((badge) => buildSafeHtml`<li>${badge}</li>`)}</ul>
</header>
${cases.map(buildCaseHtml)}
<section>${buildJsonBlock('完整序列化資料', report)}</section>
</body>
</html>`.html;
}
