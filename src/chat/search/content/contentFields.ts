import { toText } from '@/core/app';
import { parseMessageContent, type LocalMessage } from '@/model';

/**
 * Reads the content of a message field by field. A strict schema would reject old messages, which
 * lack some of today's fields, and the search would miss them.
 */
export interface ContentFields {
  type: string;
  /** Returns an empty string if the field is missing or not a string. */
  getText: (field: string) => string;
  getNumber: (field: string) => number | undefined;
  getValue: (field: string) => unknown;
}

export function readContentFields({ content }: Pick<LocalMessage, 'content'>): ContentFields {
  const fields = new Map<string, unknown>(Object.entries(parseMessageContent(content)));
  const getValue = (field: string) => fields.get(field);
  const getText = (field: string) => toText(getValue(field));
  const getNumber = (field: string) => {
    const value = getValue(field);
    return typeof value === 'number' ? value : undefined;
  };
  return { type: getText('type'), getText, getNumber, getValue };
}
