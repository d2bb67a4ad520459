import { tryParse } from '@/core/app';

export interface ContentFields {
  /** The words of a field; empty where it holds none. */
  read: (field: string) => string;
  amount?: number;
}

/** What a stored content says field by field; nothing when it is bare words. */
export function readContent(content: string): ContentFields | undefined {
  const action = tryParse(content);
  if (typeof action !== 'object' || action === null || Array.isArray(action)) return undefined;
  const fields = action as Record<string, unknown>;
  const read = (field: string) => {
    const value = fields[field];
    return typeof value === 'string' ? value.trim() : '';
  };
  return { read, amount: typeof fields.amount === 'number' ? fields.amount : undefined };
}
