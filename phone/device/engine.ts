import vm from 'node:vm';
import { now } from './node';
import { createTimers } from './timers';

/** What the phone's engine has beside the language itself. All other globals of Node go. */
const KEPT = ['TextEncoder', 'atob', 'btoa'];
/** What V8 has and the phone's engine has not. (Node needs `WebAssembly` for itself.) */
const MISSING: [owner: object, names: string[]][] = [
  [globalThis, ['SharedArrayBuffer', 'Atomics', 'Iterator', 'FinalizationRegistry']],
  [Intl, ['PluralRules', 'RelativeTimeFormat', 'ListFormat', 'DisplayNames', 'Segmenter']],
  [Intl, ['Locale', 'DurationFormat', 'supportedValuesOf']],
  [Array.prototype, ['toSorted']],
  [Array, ['fromAsync']],
  [Object, ['groupBy']],
  [Map, ['groupBy']],
];

/** Unlike `exec`, `matchAll` tells nothing of named groups. */
function forgetGroups(): void {
  const matches = Object.getPrototypeOf(''.matchAll(/$/g)) as IterableIterator<RegExpExecArray>;
  const { next } = matches;
  matches.next = function () {
    const step = next.call(this);
    if (!step.done) step.value.groups = undefined;
    return step;
  };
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
  for (const [owner, names] of MISSING) {
    for (const name of names) Reflect.deleteProperty(owner, name);
  }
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
