import { toWords } from '@/core/app/json';
import type { StoredAction } from '@/model';

/** Stored messages are not checked, and some are older than today's fields. */
export interface ContentFields {
  /** The words of a field; empty where it holds none. */
  read: (field: string) => string;
  amount?: number;
}

export function toContentFields(action: StoredAction): ContentFields {
  const fields = new Map<string, unknown>(Object.entries(action));
  const amount = fields.get('amount');
  const read = (field: string) => toWords(fields.get(field));
  return { read, amount: typeof amount === 'number' ? amount : undefined };
}
