import { toText } from '@/core/app';
import { readContent, type LocalMessage } from '@/model';

/**
 * What a message says, read field by field: stored messages are older than some of today's fields,
 * and a strict check would keep them from being found.
 */
export interface ActionRecord {
  type: string;
  /** Empty when the field is absent or holds something else. */
  text: (field: string) => string;
  number: (field: string) => number | undefined;
  get: (field: string) => unknown;
}

export function readActionRecord({ content }: Pick<LocalMessage, 'content'>): ActionRecord {
  const fields = new Map<string, unknown>(Object.entries(readContent(content)));
  const get = (field: string) => fields.get(field);
  const text = (field: string) => toText(get(field));
  const number = (field: string) => {
    const value = get(field);
    return typeof value === 'number' ? value : undefined;
  };
  return { type: text('type'), text, number, get };
}
