import { parsePromptEvaluationCase } from './parsePromptEvaluationCase';
import type { PromptEvaluationCase } from './PromptEvaluationCase';

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    throw new Error('JSON 格式錯誤');
  }
}

function extractCases(value: unknown): unknown[] {
  const list = Array.isArray(value) ? value : (value as { cases?: unknown } | null)?.cases;
  if (Array.isArray(list)) return list;
  throw new Error('JSON 必須是測試集陣列或包含 cases 陣列的物件');
}

/** Parses an exported file with test cases. Also accepts a JSON array of cases. */
export function parsePromptEvaluationCasesJson(text: string): PromptEvaluationCase[] {
  const cases = extractCases(parseJson(text)).map((value, at) =>
    parsePromptEvaluationCase(value, `cases[${at}]`),
  );
  const ids = new Set<string>();
  for (const { id } of cases) {
    if (ids.has(id)) throw new Error(`測試集 id 重複：${id}`);
    ids.add(id);
  }
  return cases;
}

export const serializePromptEvaluationCases = (cases: PromptEvaluationCase[]): string =>
  JSON.stringify({ version: 1, cases }, null, 2);
