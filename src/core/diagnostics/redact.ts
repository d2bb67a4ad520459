const HIDDEN = '[hidden]';

const SECRET_NAME = /(token|authorization|cookies?|password|secret)$/i;

const SECRET_TEXTS: [RegExp, string][] = [
  // A query parameter, also of an address that is itself encoded in another one.
  [/((?:token|password|secret)(?:=|%(?:25)*3D))(?:(?!%(?:25)*26)[^&\s"'])+/gi, `$1${HIDDEN}`],
  // A field of JSON text.
  [/((?:token|password|secret)\\?["']\s*:\s*\\?["'])[^"'\\]+/gi, `$1${HIDDEN}`],
  [/\bBearer\s+[\w.~+/=-]+/gi, HIDDEN],
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, HIDDEN],
];

type Fields = Record<string, unknown>;

const isObject = (value: unknown): value is Fields => typeof value === 'object' && value !== null;

const hideInText = (text: string): string =>
  SECRET_TEXTS.reduce((rest, [pattern, shown]) => rest.replace(pattern, shown), text);

/** Instances of other classes are left alone: they may be as large as the whole page. */
const canLookInto = (value: Fields): boolean => {
  if (Array.isArray(value) || value instanceof Error) return true;
  const prototype = Object.getPrototypeOf(value) as unknown;
  return prototype === null || prototype === Object.prototype;
};

/** How a request was sent: its headers hold the tokens, its body what the user wrote. */
const isRequestConfig = (value: Fields): boolean =>
  isObject(value.headers) && 'url' in value && 'method' in value;

function isSecretField(name: string, value: unknown): boolean {
  if (name === 'headers') return isObject(value);
  if (name === 'request') return isObject(value) && !canLookInto(value);
  return SECRET_NAME.test(name) && (isObject(value) || (typeof value === 'string' && value !== ''));
}

/** An error's own texts are not among its enumerable fields. */
const fieldsOf = (value: Fields): [string, unknown][] =>
  value instanceof Error
    ? [
        ['name', value.name],
        ['message', value.message],
        ['stack', value.stack],
        ...(value.cause === undefined ? [] : [['cause', value.cause] as [string, unknown]]),
        ...Object.entries(value),
      ]
    : Object.entries(value);

function holdsSecret(value: unknown, seen: Set<unknown>): boolean {
  if (typeof value === 'string') return hideInText(value) !== value;
  if (!isObject(value) || seen.has(value)) return false;
  seen.add(value);
  if (value instanceof Map || value instanceof Set) return holdsSecret([...value], seen);
  if (!canLookInto(value)) return false;
  return fieldsOf(value).some(
    ([name, field]) => isSecretField(name, field) || holdsSecret(field, seen),
  );
}

function copyWithout(value: unknown, copies: Map<unknown, unknown>): unknown {
  if (typeof value === 'string') return hideInText(value);
  if (!isObject(value)) return value;
  if (copies.has(value)) return copies.get(value);
  if (value instanceof Map) {
    return new Map(copyWithout([...value], copies) as [unknown, unknown][]);
  }
  if (value instanceof Set) return new Set(copyWithout([...value], copies) as unknown[]);
  if (!canLookInto(value)) return value;

  const copy = (Array.isArray(value) ? [] : value instanceof Error ? new Error() : {}) as Fields;
  copies.set(value, copy);
  const fields = isRequestConfig(value)
    ? Object.entries({ method: value.method, url: value.url })
    : fieldsOf(value);
  for (const [name, field] of fields) {
    copy[name] = isSecretField(name, field) ? HIDDEN : copyWithout(field, copies);
  }
  return copy;
}

/**
 * The value itself when it holds no token, password or request header, else a copy without
 * them. Failed requests carry both, so everything that is logged or reported passes here.
 */
export function withoutSecrets<T>(value: T): T {
  try {
    return holdsSecret(value, new Set()) ? (copyWithout(value, new Map()) as T) : value;
  } catch {
    // Where a field cannot be read, nobody knows what the others hold.
    return Object.prototype.toString.call(value) as T;
  }
}
