import { REPAIRABLE_REPLY_FORMAT_ERRORS } from './replyFormatDeviations';

const ESCAPED_CHARACTERS: Partial<Record<string, string>> = {
  n: '\n',
  r: '\r',
  t: '\t',
  b: '\b',
  f: '\f',
};

export const unescapeJson = (text: string): string =>
  text.replace(
    REPAIRABLE_REPLY_FORMAT_ERRORS.escapedCharacter.pattern,
    (_, code?: string, char = '') =>
      code ? String.fromCharCode(parseInt(code, 16)) : (ESCAPED_CHARACTERS[char] ?? char),
  );

/**
 * Matches the "}" at the end of an action. If this "}" seems to be inside a string, the model has
 * forgotten the closing quotation mark.
 */
const OBJECT_END_PATTERN = /\}\s*(?:$|,\s*\{\s*"type")/y;

function matchesAtPosition(pattern: RegExp, text: string, position: number): boolean {
  pattern.lastIndex = position;
  return pattern.test(text);
}

const ESCAPES_BY_CONTROL_CHARACTER: Readonly<Record<string, string>> = {
  '\n': '\\n',
  '\r': '\\r',
  '\t': '\\t',
};

const escapeControlCharacter = (char: string): string =>
  ESCAPES_BY_CONTROL_CHARACTER[char] ?? `\\u${char.charCodeAt(0).toString(16).padStart(4, '0')}`;

/** Escapes raw line breaks inside strings and closes strings that were left open. */
function sanitizeAiJson(text: string): string {
  let result = '';
  let isInString = false;
  for (let i = 0; i < text.length; i++) {
    const char = text[i]!;
    if (!isInString) {
      isInString = char === '"';
      result += char;
    } else if (char === '\\') {
      result += char + (text[++i] ?? '');
    } else if (char === '}' && matchesAtPosition(OBJECT_END_PATTERN, text, i)) {
      isInString = false;
      result += '"}';
    } else {
      isInString = char !== '"';
      result += char <= '\u001f' ? escapeControlCharacter(char) : char;
    }
  }
  return isInString ? `${result}"` : result;
}

function tryParseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/**
 * Parses JSON, or lines with one JSON object each. Returns an empty list if the text has neither
 * format.
 */
export function parseJsonValues(response: string): unknown[] {
  if (!/^[[{]/.test(response)) return [];
  const value = tryParseJson(response);
  if (value !== undefined) return [value];
  const text = sanitizeAiJson(response);
  const lines = tryParseJson(`[${text.replace(/\}[^\S\n]*\n\s*\{/g, '},{')}]`);
  return Array.isArray(lines) ? lines : [];
}
