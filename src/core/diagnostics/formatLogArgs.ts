const nameFunction = (value: { name: string }) => `[Function ${value.name || 'anonymous'}]`;

const toJson = (value: unknown) => JSON.stringify(value, null, 2);

/** Writes each object once; where it comes again, it may be a circle. */
function toJsonOnce(value: object): string | undefined {
  const written = new Set<unknown>();
  return JSON.stringify(
    value,
    (_key, field: unknown) => {
      if (typeof field === 'bigint') return `${field}n`;
      if (typeof field === 'function') return nameFunction(field);
      if (typeof field === 'symbol') return String(field);
      if (typeof field !== 'object' || field === null) return field;
      if (written.has(field)) return '[Circular]';
      written.add(field);
      return field;
    },
    2,
  );
}

function formatObject(value: object): string | undefined {
  if (value instanceof Date) return value.toISOString();
  if (value instanceof Error) {
    return toJson({ name: value.name, message: value.message, stack: value.stack });
  }
  if (value instanceof Map) return toJson({ type: 'Map', entries: [...value] });
  if (value instanceof Set) return toJson({ type: 'Set', values: [...value] });
  return toJsonOnce(value);
}

function formatArg(value: unknown): string {
  if (typeof value === 'bigint') return `${value}n`;
  if (typeof value === 'function') return nameFunction(value);
  if (typeof value !== 'object' || value === null) return String(value);
  const kind = Object.prototype.toString.call(value);
  try {
    return formatObject(value) ?? kind;
  } catch {
    return kind;
  }
}

/** All arguments of a logged call as one text, for the clipboard. */
export const formatLogArgs = (args: readonly unknown[]): string => args.map(formatArg).join(' ');
