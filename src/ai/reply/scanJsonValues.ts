import { repairJsonToken } from './repairToken';

const reasonOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error);

function parseToken(kind: string, token: string): unknown {
  try {
    return JSON.parse(token);
  } catch (error) {
    throw new Error(`无法解析${kind} token:\n${token}\n原因: ${reasonOf(error)}`);
  }
}

/** Parses one object or list, repaired where it needs to be. */
function parseBracketed(token: string): unknown {
  try {
    return JSON.parse(token);
  } catch {
    const repaired = repairJsonToken(token);
    try {
      return JSON.parse(repaired);
    } catch (error) {
      throw new Error(
        `无法解析 JSON token:\n${token}\n修复后:\n${repaired}\n原因: ${reasonOf(error)}`,
      );
    }
  }
}

/** The end of the object or list that opens at `start`, or -1 when nothing closes it. */
function findBracketedEnd(text: string, start: number): number {
  let depth = 0;
  let inString = false;
  for (let i = start; i < text.length; i++) {
    const char = text[i]!;
    if (inString) {
      if (char === '\\') i++;
      else inString = char !== '"';
    } else if (char === '"') inString = true;
    else if (char === '{' || char === '[') depth++;
    else if ((char === '}' || char === ']') && --depth === 0) return i + 1;
  }
  return -1;
}

const STRING = /"(?:\\[\s\S]|[^"\\])*"?/y;
const NUMBER = /[-\d][-+.eE\d]*/y;
const WORD = /true|false|null/y;

function matchAt(pattern: RegExp, text: string, position: number): string | undefined {
  pattern.lastIndex = position;
  return pattern.exec(text)?.[0];
}

/** The first object after an opening bracket that nothing closes, or null when it is unreadable. */
export function readFirstOfUnclosedList(text: string): unknown[] | null {
  const opening = text.indexOf('[');
  if (opening === -1 || text.includes(']')) return null;
  const list = text.slice(opening + 1).trimStart();
  if (!list.startsWith('{')) return null;
  const end = findBracketedEnd(list, 0);
  if (end === -1) return null;
  try {
    return [parseBracketed(list.slice(0, end))];
  } catch {
    return null;
  }
}

/** Every JSON value in a text, whatever stands between them. */
export function scanJsonValues(text: string): unknown[] {
  const values: unknown[] = [];
  let position = 0;
  while (position < text.length) {
    const char = text[position]!;
    if (char === '{' || char === '[') {
      const end = findBracketedEnd(text, position);
      if (end === -1) throw new Error('未找到配对的括号，JSON 可能不完整');
      values.push(parseBracketed(text.slice(position, end)));
      position = end;
      continue;
    }
    const string = matchAt(STRING, text, position);
    const number = matchAt(NUMBER, text, position);
    const word = matchAt(WORD, text, position);
    if (string) values.push(parseToken('字符串', string));
    else if (number) values.push(parseToken('数字', number));
    else if (word) values.push(JSON.parse(word));
    position += (string ?? number ?? word ?? char).length;
  }
  return values;
}
