import type { SqlValue } from '@/platform/database';

/** SQL text with the parameters for its placeholders. */
export interface SqlWithParams {
  readonly text: string;
  readonly params: readonly SqlValue[];
}

/**
 * Builds SQL from a template. Values of type `SqlWithParams` become part of the SQL text, and all
 * other values become parameters.
 */
export function sql(
  texts: TemplateStringsArray,
  ...parts: (SqlWithParams | SqlValue)[]
): SqlWithParams {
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
