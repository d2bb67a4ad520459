import { fixUnescapedQuotesInJsonStrings, sanitizeAiJson } from './jsonText';
import { readFirstOfUnclosedList, scanJsonValues } from './scanJsonValues';

/** The list between the first "[" and the last "]", when that is one. */
function parseOutermostList(text: string): unknown[] | null {
  const start = text.indexOf('[');
  const end = text.lastIndexOf(']');
  if (start === -1 || end < start) return null;
  try {
    const value: unknown = JSON.parse(text.slice(start, end + 1));
    return Array.isArray(value) ? value : null;
  } catch {
    return null;
  }
}

/**
 * Reads a model's answer into a list, repairing as much as it can. The errors of what cannot be
 * read are written for the user.
 */
export function robustParseToArray(text: unknown): unknown[] {
  if (typeof text !== 'string') throw new Error('input must be a string');
  const bare = text.replace(/```(?:json)?/gi, '').trim();
  const intact = parseOutermostList(bare);
  if (intact) return intact;

  const repaired = fixUnescapedQuotesInJsonStrings(sanitizeAiJson(bare));
  const list = parseOutermostList(repaired) ?? readFirstOfUnclosedList(repaired);
  if (list) return list;

  const values = scanJsonValues(repaired);
  if (values.length === 1 && Array.isArray(values[0])) return values[0];
  if (values.length > 0) return values;

  const words = repaired.trim();
  if (words && !/["[\]{}]/.test(words)) return [{ type: 'text', content: words }];
  throw new Error('未解析出任何 JSON 元素');
}
