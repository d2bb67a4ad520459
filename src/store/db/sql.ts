import type { SqlValue } from '@/platform/database';

/** SQL text with the values for its question marks. */
export interface Sql {
  readonly text: string;
  readonly params: readonly SqlValue[];
}

/** Writes SQL in which other pieces of SQL stand as they are and every value becomes a parameter. */
export function sql(texts: TemplateStringsArray, ...parts: (Sql | SqlValue)[]): Sql {
  let text = texts[0] ?? '';
  const params: SqlValue[] = [];
  parts.forEach((part, i) => {
    if (typeof part === 'object' && part !== null) {
      text += part.text;
      params.push(...part.params);
    } else {
      text += '?';
      params.push(part);
    }
    text += texts[i + 1];
  });
  return { text, params };
}
