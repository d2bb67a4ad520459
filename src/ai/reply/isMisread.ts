import { messageActionSchema, promptActionSchema } from '@/model';

const FIELDS = new Set(
  [...messageActionSchema.options, ...promptActionSchema.options].flatMap(({ shape }) =>
    Object.keys(shape),
  ),
);

/** Its other half was taken for the end of the words. */
const hasHalfAQuote = (value: unknown): boolean =>
  typeof value === 'string' && value.split('"').length % 2 === 0;

/**
 * Whether words of a role were taken for a field, or for a kind. Models also add fields of their own,
 * like the role's mood, and those do no harm.
 */
export function isMisread(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  const held = Object.values(value);
  if (held.some(isMisread)) return true;
  if (Array.isArray(value)) return false;
  const strangers = Object.entries(value).filter(([name]) => !FIELDS.has(name));
  return (
    /\W/.test(String((value as { type?: unknown }).type ?? '')) ||
    strangers.some(([, words]) => words === undefined) ||
    (strangers.length > 0 && held.some(hasHalfAQuote))
  );
}
