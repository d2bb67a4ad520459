import { messageActionSchema, promptActionSchema } from '@/model';

const KNOWN_ACTION_FIELDS = new Set(
  [...messageActionSchema.options, ...promptActionSchema.options].flatMap(({ shape }) =>
    Object.keys(shape),
  ),
);

/**
 * Whether the parser of broken JSON has probably mistaken a part of the role's text for a field
 * name or a type. An unknown field alone is no sign of this, because models invent fields.
 */
export function hasTextMistakenForJsonField(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  const fieldValues = Object.values(value);
  if (fieldValues.some(hasTextMistakenForJsonField)) return true;
  if (Array.isArray(value)) return false;

  // A type with spaces or punctuation is probably text. For example, the parser reads the type of
  // `{"type":"text","See you!"}` as `text","See you!`.
  const { type = '' } = value as { type?: unknown };
  const hasTextInType = /\W/.test(String(type));

  // Quotation marks inside a text can make a part of the text look like a field. For example,
  // `{"content":"Read "Dune", "Emma": both"}` seems to have a field "Emma". Often, such a field has
  // no value, or a value contains an odd number of quotation marks.
  const unknownFields = Object.entries(value).filter(([name]) => !KNOWN_ACTION_FIELDS.has(name));
  const hasTextAsField =
    unknownFields.some(([, fieldValue]) => fieldValue === undefined) ||
    (unknownFields.length > 0 && fieldValues.some(hasUnpairedQuote));
  return hasTextInType || hasTextAsField;
}

const hasUnpairedQuote = (value: unknown): boolean =>
  typeof value === 'string' && value.split('"').length % 2 === 0;
