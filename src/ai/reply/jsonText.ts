/** A "}" after which the text ends or goes on with the next action object. */
const OBJECT_BOUNDARY = /\}\s*(?:$|,\s*\{\s*"type")/y;

function matchesAt(pattern: RegExp, text: string, position: number): boolean {
  pattern.lastIndex = position;
  return pattern.test(text);
}

const SHORT_ESCAPES: Readonly<Record<string, string>> = { '\n': '\\n', '\r': '\\r', '\t': '\\t' };

const escapeControlCharacter = (char: string): string =>
  SHORT_ESCAPES[char] ?? `\\u${char.charCodeAt(0).toString(16).padStart(4, '0')}`;

/** Escapes raw line breaks inside strings and closes strings that were left open. */
export function sanitizeAiJson(text: string): string {
  let result = '';
  let inString = false;
  for (let i = 0; i < text.length; i++) {
    const char = text[i]!;
    if (!inString) {
      inString = char === '"';
      result += char;
    } else if (char === '\\') {
      result += char + (text[++i] ?? '');
    } else if (char === '}' && matchesAt(OBJECT_BOUNDARY, text, i)) {
      inString = false;
      result += '"}';
    } else {
      inString = char !== '"';
      result += char <= '\u001f' ? escapeControlCharacter(char) : char;
    }
  }
  return inString ? `${result}"` : result;
}
