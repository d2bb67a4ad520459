import fs from 'node:fs';
import path from 'node:path';
import vm from 'node:vm';
import { createExpo, takePhoto } from './expo';
import { createReactNative, request, type Platform } from './reactNative';
import { createScreen } from './screen';
import { createWorklets } from './worklets';
import { createYoga } from './yoga';
import type { Any } from './Any';

export interface PhoneOptions {
  platform: Platform;
  /** The phone's bundle, as `expo export --no-bytecode` writes it. */
  bundle: string;
  /** The backend, to which all requests for `BACKEND` go. */
  backendUrl: string;
  /** The project's `node_modules`. */
  modules: string;
  /** Where the phone keeps its files; the same folder again is a cold start. */
  folder: string;
  appConfig: object;
  /** How large a text becomes; without it, a guess. */
  measureText?: Parameters<typeof createScreen>[1];
  /** Sees every problem that the app would report, or die of. */
  onProblem: (problem: string) => void;
  log?: (level: string, text: string) => void;
}

/** The address of the backend that the bundle is built with. */
export const BACKEND = 'http://backend.phone';

/** What the phone's engine has beside the language itself. All other globals of Node go. */
const ENGINE = [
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

/** What the app and its libraries write to. */
const CONSOLE = ['debug', 'log', 'info', 'warn', 'error', 'trace', 'table', 'group', 'groupEnd'];

export async function startPhone(options: PhoneOptions) {
  const { platform, onProblem, log = () => undefined } = options;
  const { loadYoga } = await import('yoga-layout/load');
  const screen = createScreen(createYoga(await loadYoga()), options.measureText);
  const callable = new Map<string, () => Any>();
  const call = (module: string, name: string, ...args: unknown[]) =>
    callable.get(module)!()[name](...args);
  /** An error may come from the animations' runtime, which has a class of its own for it. */
  const describe = (error: unknown) => (error as Error | undefined)?.stack ?? String(error);

  const emit = (event: string, payload: unknown) => {
    if (event === 'phone:error') onProblem(`exception: ${JSON.stringify(payload).slice(0, 1500)}`);
    else call('RCTDeviceEventEmitter', 'emit', event, payload);
  };
  const network: typeof request = (ask) =>
    request({ ...ask, url: ask.url.replace(BACKEND, options.backendUrl) });
  const readFile = (uri: string) =>
    fs.readFileSync(decodeURIComponent(uri.replace(/^file:\/\//, '')));
  const modules = createReactNative(
    platform,
    emit,
    readFile,
    () => takePhoto(options.folder),
    network,
  );
  modules.NativeDOMCxx = screen.dom;
  const expo = createExpo({ ...options, network });
  const worklets = createWorklets(
    options.modules,
    (error) => onProblem(`animation: ${describe(error)}`),
    screen.animate,
  );

  // Node's own things, which the phone has not.
  const node = { setTimeout, clearTimeout, setInterval, process };
  const source = fs.readFileSync(options.bundle, 'utf8');
  const language = new Set(
    vm.runInNewContext('Object.getOwnPropertyNames(globalThis)') as string[],
  );
  node.process.on('uncaughtException', (error) => onProblem(`uncaught: ${describe(error)}`));
  node.process.on('unhandledRejection', (error) => onProblem(`unhandled: ${describe(error)}`));
  for (const name of Object.getOwnPropertyNames(globalThis)) {
    if (!language.has(name) && !ENGINE.includes(name)) Reflect.deleteProperty(globalThis, name);
  }
  for (const name of MISSING) Reflect.deleteProperty(globalThis, name);
  for (const name of MISSING_INTL) Reflect.deleteProperty(Intl, name);

  const timers = new Map<number, NodeJS.Timeout>();
  let lastTimer = 0;
  const timer =
    (start: typeof setTimeout) =>
    (work: (...args: unknown[]) => void, delay?: number, ...args: unknown[]) => {
      const id = ++lastTimer;
      timers.set(id, start(work, delay, ...args) as unknown as NodeJS.Timeout);
      return id;
    };
  const clear = (id: number) => {
    node.clearTimeout(timers.get(id));
    timers.delete(id);
  };
  const told =
    (level: string) =>
    (...words: unknown[]) =>
      log(level, words.map((word) => (typeof word === 'string' ? word : describe(word))).join(' '));

  Object.assign(globalThis, {
    global: globalThis,
    HermesInternal: {
      getRuntimeProperties: () => ({}),
      hasPromise: () => true,
      enablePromiseRejectionTracker: () => undefined,
    },
    // The animations' runtime copies what it finds in here.
    console: Object.fromEntries(CONSOLE.map((level) => [level, told(level)])),
    setTimeout: timer(node.setTimeout),
    clearTimeout: clear,
    setInterval: timer(node.setInterval as never),
    clearInterval: clear,
    requestAnimationFrame: (work: (time: number) => void) =>
      timer(node.setTimeout)(() => work(now()), 16),
    cancelAnimationFrame: clear,
    nativePerformanceNow: now,
    RN$Bridgeless: true,
    RN$registerCallableModule: (name: string, make: () => object) => callable.set(name, make),
    RN$handleException: (error: unknown, isFatal: boolean) => {
      onProblem(`${isFatal ? 'fatal' : 'exception'}: ${describe(error)}`);
      return true;
    },
    nativeFabricUIManager: screen.manager,
    nativeModuleProxy: new Proxy({}, { get: (_, name) => modules[String(name)] ?? null }),
    __nativeComponentRegistry__hasComponent: () => true,
    // Views of the old kind; the app has none.
    RN$LegacyInterop_UIManager_getConstants: () => ({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
    RN$LegacyInterop_UIManager_getDefaultEventTypes: () => [],
    expo,
    __workletsModuleProxy: worklets.host,
    __reanimatedModuleProxy: new Proxy(
      {},
      { get: (_, name) => (name === 'getSettledUpdates' ? () => [] : () => -1) },
    ),
  });

  const run = () => {
    vm.runInThisContext(source, { filename: path.basename(options.bundle) });
    call('AppRegistry', 'runApplication', 'main', { rootTag: 11, initialProps: {}, fabric: true });
  };
  /** Opens an address of the app, as another app would. */
  const openUrl = (url: string) => emit('url', { url });
  return { run, screen, emit, openUrl };
}

const begin = process.hrtime.bigint();
const hrtime = process.hrtime.bigint;
const now = (): number => Number(hrtime() - begin) / 1e6;
