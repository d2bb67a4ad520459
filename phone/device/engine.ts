import vm from 'node:vm';
import { now } from './node';
import { createPhoneTimers } from './phoneTimers';

/**
 * Globals of Node that the phone's JavaScript engine also has. All other globals that are not part
 * of the language are removed.
 */
const NODE_GLOBALS_AVAILABLE_ON_PHONE = ['TextEncoder', 'atob', 'btoa'];
/**
 * Globals and methods that V8 has and the phone's engine lacks. `WebAssembly` is not listed,
 * because Node itself needs it.
 */
const V8_FEATURES_MISSING_ON_PHONE: [owner: object, names: string[]][] = [
  [globalThis, ['SharedArrayBuffer', 'Atomics', 'Iterator', 'FinalizationRegistry']],
  [Intl, ['PluralRules', 'RelativeTimeFormat', 'ListFormat', 'DisplayNames', 'Segmenter']],
  [Intl, ['Locale', 'DurationFormat', 'supportedValuesOf']],
  [Array.prototype, ['toSorted']],
  [Array, ['fromAsync']],
  [Object, ['groupBy']],
  [Map, ['groupBy']],
];

/**
 * Removes named groups from the results of `matchAll`, because the phone's engine returns them only
 * from `exec`.
 */
function disableNamedGroupsInMatchAll(): void {
  const matches = Object.getPrototypeOf(''.matchAll(/$/g)) as IterableIterator<RegExpExecArray>;
  const { next } = matches;
  matches.next = function () {
    const step = next.call(this);
    if (!step.done) step.value.groups = undefined;
    return step;
  };
}

const CONSOLE_METHODS = [
  'debug',
  'log',
  'info',
  'warn',
  'error',
  'trace',
  'table',
  'assert',
].concat('group', 'groupEnd');

/**
 * Changes Node's global object to match that of the phone's JavaScript engine. This cannot be
 * undone.
 */
export function makeNodeGlobalsMatchPhone(writeLog: (level: string, words: unknown[]) => void) {
  const { globals, settle } = createPhoneTimers();
  const names = vm.runInNewContext('Object.getOwnPropertyNames(globalThis)') as string[];
  const languageGlobals = new Set(names);
  for (const name of Object.getOwnPropertyNames(globalThis)) {
    if (!languageGlobals.has(name) && !NODE_GLOBALS_AVAILABLE_ON_PHONE.includes(name))
      Reflect.deleteProperty(globalThis, name);
  }
  for (const [owner, names] of V8_FEATURES_MISSING_ON_PHONE) {
    for (const name of names) Reflect.deleteProperty(owner, name);
  }
  disableNamedGroupsInMatchAll();

  Object.assign(globalThis, {
    global: globalThis,
    HermesInternal: {
      getRuntimeProperties: () => ({}),
      hasPromise: () => true,
      enablePromiseRejectionTracker: () => undefined,
    },
    // Replace Node's console with plain functions, because Reanimated copies the console to its own
    // JavaScript runtime.
    console: Object.fromEntries(
      CONSOLE_METHODS.map((level) => [level, (...words: unknown[]) => writeLog(level, words)]),
    ),
    ...globals,
    nativePerformanceNow: now,
  });
  return { settle };
}
