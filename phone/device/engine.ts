import vm from 'node:vm';
import { now } from './node';
import { createTimers } from './timers';

/** What the phone's engine has beside the language itself. All other globals of Node go. */
const KEPT = [
  'globalThis',
  'TextEncoder',
  'atob',
  'btoa',
  'escape',
  'unescape',
  'WeakRef',
  'FinalizationRegistry',
];
/** What V8 has and the phone's engine has not. (Node needs `WebAssembly` for itself.) */
const MISSING = ['SharedArrayBuffer', 'Atomics', 'Iterator'];
const MISSING_INTL = [
  'PluralRules',
  'RelativeTimeFormat',
  'ListFormat',
  'DisplayNames',
  'Segmenter',
  'Locale',
  'DurationFormat',
  'supportedValuesOf',
];

/** Unlike `exec`, it tells nothing of named groups. */
function forgetGroups(): void {
  const { matchAll } = String.prototype;
  String.prototype.matchAll = function* (this: string, pattern: RegExp) {
    for (const match of matchAll.call(this, pattern)) {
      match.groups = undefined;
      yield match;
    }
  } as typeof matchAll;
}

/** What the app and its libraries write to. */
const CONSOLE = ['debug', 'log', 'info', 'warn', 'error', 'trace', 'table', 'assert'].concat(
  'group',
  'groupEnd',
);

/** Makes Node's global object that of a phone's engine. There is no way back. */
export function becomeEngine(write: (level: string, words: unknown[]) => void) {
  const { globals, settle } = createTimers();
  const names = vm.runInNewContext('Object.getOwnPropertyNames(globalThis)') as string[];
  const language = new Set(names);
  for (const name of Object.getOwnPropertyNames(globalThis)) {
    if (!language.has(name) && !KEPT.includes(name)) Reflect.deleteProperty(globalThis, name);
  }
  for (const name of MISSING) Reflect.deleteProperty(globalThis, name);
  for (const name of MISSING_INTL) Reflect.deleteProperty(Intl, name);
  Reflect.deleteProperty(Array.prototype, 'toSorted');
  forgetGroups();

  Object.assign(globalThis, {
    global: globalThis,
    HermesInternal: {
      getRuntimeProperties: () => ({}),
      hasPromise: () => true,
      enablePromiseRejectionTracker: () => undefined,
    },
    // The animations' runtime copies what it finds in here.
    console: Object.fromEntries(
      CONSOLE.map((level) => [level, (...words: unknown[]) => write(level, words)]),
    ),
    ...globals,
    nativePerformanceNow: now,
  });
  return { settle };
}
