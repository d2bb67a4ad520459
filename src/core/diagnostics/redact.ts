import { getLogTextOfError } from './logTextsOfErrors';

const SECRET_PLACEHOLDER = '[hidden]';

const SECRET_FIELD_NAME_PATTERN = /(token|authorization|cookies?|password|secret)$/i;

const TEXT_SECRET_PATTERNS: [pattern: RegExp, replacement: string][] = [
  // Matches secret parameters in URLs, such as "token=…". If the URL is encoded inside another URL,
  // "=" is written as "%3D".
  [
    /((?:token|password|secret)(?:=|%(?:25)*3D))(?:(?!%(?:25)*26)[^&\s"'])+/gi,
    `$1${SECRET_PLACEHOLDER}`,
  ],
  // Matches the value of a secret in JSON, such as "token":"…". The value can contain escaped
  // quotes, which do not end it.
  [/((?:token|password|secret)(["'])\s*:\s*\2)(?:\\.|(?!\2)[^\\])+/gi, `$1${SECRET_PLACEHOLDER}`],
  // Matches the value of a secret in JSON that is itself inside a JSON string, such as
  // \"token\":\"…\".
  [
    /((?:token|password|secret)\\(["'])\s*:\s*\\\2)(?:\\\\(?:\\.|[^\\])|(?!\2)[^\\])+/gi,
    `$1${SECRET_PLACEHOLDER}`,
  ],
  [/\bBearer\s+[\w.~+/=-]+/gi, SECRET_PLACEHOLDER],
  // Matches a JSON Web Token.
  [/\beyJ[\w-]+\.[\w-]+\.[\w-]*/g, SECRET_PLACEHOLDER],
];

type ObjectFields = Record<string, unknown>;

const isObject = (value: unknown): value is ObjectFields =>
  typeof value === 'object' && value !== null;

const redactText = (text: string): string =>
  TEXT_SECRET_PATTERNS.reduce(
    (redacted, [pattern, replacement]) => redacted.replace(pattern, replacement),
    text,
  );

/**
 * Whether to search the fields of an object. Returns true only for arrays, errors and plain
 * objects, because other objects can be very large, such as the elements of a page.
 */
const shouldSearchFieldsForSecrets = (value: ObjectFields): boolean => {
  if (Array.isArray(value) || value instanceof Error) return true;
  const prototype = Object.getPrototypeOf(value) as unknown;
  return prototype === null || prototype === Object.prototype;
};

/**
 * Whether an object describes an HTTP request. Copies of such an object must contain only its
 * method and URL, because its headers contain tokens and its body contains user data.
 */
const isRequestConfig = (value: ObjectFields): boolean =>
  isObject(value.headers) && 'url' in value && 'method' in value;

/** Whether an object is the response to an HTTP request. */
const isResponse = (value: ObjectFields): boolean =>
  isObject(value.headers) && 'status' in value && 'data' in value;

/**
 * Returns only the status of a response, and the code and the message of its error. The rest of the
 * response can contain tokens, and texts that the user has written.
 */
function getLoggableResponseEntries({ status, data }: ObjectFields): [string, unknown][] {
  const { code, message } = isObject(data) ? data : {};
  return Object.entries({ status, data: { code, message } });
}

function isSecretField(name: string, value: unknown): boolean {
  if (name === 'headers') return isObject(value);
  // Hide the HTTP client's request object, because it contains the headers. Do not hide a plain
  // object: its fields are searched for secrets one by one.
  if (name === 'request') return isObject(value) && !shouldSearchFieldsForSecrets(value);
  if (!SECRET_FIELD_NAME_PATTERN.test(name)) return false;
  return isObject(value) || (typeof value === 'string' && value !== '');
}

/**
 * Like `Object.entries`, but also returns the non-enumerable fields of errors, such as `message`.
 */
function getEntries(value: ObjectFields): [string, unknown][] {
  if (!(value instanceof Error)) return Object.entries(value);
  const entries: [string, unknown][] = [
    ['name', value.name],
    ['message', value.message],
    ['stack', value.stack],
  ];
  if (value.cause !== undefined) entries.push(['cause', value.cause]);
  return [...entries, ...Object.entries(value)];
}

/** Returns the fields to copy. The caller must still remove secrets from their values. */
function getEntriesToCopy(value: ObjectFields): [string, unknown][] {
  if (isRequestConfig(value)) return Object.entries({ method: value.method, url: value.url });
  return isResponse(value) ? getLoggableResponseEntries(value) : getEntries(value);
}

function containsSecret(value: unknown, visited: Set<unknown>): boolean {
  if (typeof value === 'string') return redactText(value) !== value;
  if (!isObject(value) || visited.has(value)) return false;
  visited.add(value);
  if (getLogTextOfError(value)) return true;
  if (value instanceof Map || value instanceof Set) return containsSecret([...value], visited);
  if (!shouldSearchFieldsForSecrets(value)) return false;
  return getEntries(value).some(
    ([name, field]) => isSecretField(name, field) || containsSecret(field, visited),
  );
}

/**
 * Copies a value without its secrets. `copies` contains the objects that were already copied, to
 * handle circular references.
 */
function copyWithoutSecrets(value: unknown, copies: Map<unknown, unknown>): unknown {
  if (typeof value === 'string') return redactText(value);
  if (!isObject(value)) return value;
  if (copies.has(value)) return copies.get(value);
  const logText = getLogTextOfError(value);
  if (logText) return logText;
  if (value instanceof Map) {
    return new Map(copyWithoutSecrets([...value], copies) as [unknown, unknown][]);
  }
  if (value instanceof Set) return new Set(copyWithoutSecrets([...value], copies) as unknown[]);
  if (!shouldSearchFieldsForSecrets(value)) return value;

  const copy = createEmptyObjectOfSameKind(value);
  copies.set(value, copy);
  for (const [name, field] of getEntriesToCopy(value)) {
    copy[name] = isSecretField(name, field)
      ? SECRET_PLACEHOLDER
      : copyWithoutSecrets(field, copies);
  }
  return copy;
}

function createEmptyObjectOfSameKind(value: ObjectFields): ObjectFields {
  // These casts are safe, because the caller only sets fields by their names, which also works on
  // arrays and errors.
  if (Array.isArray(value)) return [] as unknown as ObjectFields;
  if (value instanceof Error) return new Error() as unknown as ObjectFields;
  return {};
}

/**
 * Returns the value without secrets, such as tokens, and without most data of HTTP requests and
 * responses. Pass everything through this function before logging or reporting it.
 */
export function redactSecrets<T>(value: T): T {
  try {
    return containsSecret(value, new Set()) ? (copyWithoutSecrets(value, new Map()) as T) : value;
  } catch {
    // Reading a property of the value has failed, so the value may contain secrets. Return only its
    // type, such as "[object Object]".
    return Object.prototype.toString.call(value) as T;
  }
}
