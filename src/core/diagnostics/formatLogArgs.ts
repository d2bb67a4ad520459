const formatFunctionName = (value: { name: string }) => `[Function ${value.name || 'anonymous'}]`;

const toJson = (value: unknown) => JSON.stringify(value, null, 2);

/**
 * Formats an object as JSON. Each further occurrence of the same object becomes "[Circular]",
 * because `JSON.stringify` throws if an object contains itself.
 */
function toJsonWithoutCycles(value: object): string | undefined {
  const visited = new Set<unknown>();
  return JSON.stringify(
    value,
    (_key, field: unknown) => {
      if (typeof field === 'bigint') return `${field}n`;
      if (typeof field === 'function') return formatFunctionName(field);
      if (typeof field === 'symbol') return String(field);
      if (typeof field !== 'object' || field === null) return field;
      if (visited.has(field)) return '[Circular]';
      visited.add(field);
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
  return toJsonWithoutCycles(value);
}

function formatArg(value: unknown): string {
  if (typeof value === 'bigint') return `${value}n`;
  if (typeof value === 'function') return formatFunctionName(value);
  if (typeof value !== 'object' || value === null) return String(value);
  const typeName = Object.prototype.toString.call(value);
  try {
    return formatObject(value) ?? typeName;
  } catch {
    return typeName;
  }
}

/**
 * Formats the arguments of a log call as a single string, which the log console copies to the
 * clipboard.
 */
export const formatLogArgs = (args: readonly unknown[]): string => args.map(formatArg).join(' ');
