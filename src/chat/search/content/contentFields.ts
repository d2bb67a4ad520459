import { getStringOrEmpty } from '@/core/app';
import { parseMessageContent, type LocalMessage } from '@/model';

/**
 * Reads the fields of a message's content. There is no strict schema, because messages from earlier
 * app versions lack some fields, but must still be found.
 */
export interface MessageFieldGetters {
  type: string;
  /** Returns the text in a field, or an empty string if the field contains no text. */
  getText: (field: string) => string;
  getNumber: (field: string) => number | undefined;
  getValue: (field: string) => unknown;
}

export function createMessageFieldGetters({
  content,
}: Pick<LocalMessage, 'content'>): MessageFieldGetters {
  const fields = new Map<string, unknown>(Object.entries(parseMessageContent(content)));
  const getValue = (field: string) => fields.get(field);
  const getText = (field: string) => getStringOrEmpty(getValue(field));
  const getNumber = (field: string) => {
    const value = getValue(field);
    return typeof value === 'number' ? value : undefined;
  };
  return { type: getText('type'), getText, getNumber, getValue };
}
