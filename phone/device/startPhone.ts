import fs from 'node:fs';
import path from 'node:path';
import v8 from 'node:v8';
import vm from 'node:vm';
import { BACKEND_URL_PLACEHOLDER } from '../../scripts/buildPhoneBundle';
import { simulateAlerts } from './alerts';
import { makeNodeGlobalsMatchPhone } from './engine';
import { simulateExpo } from './expo';
import { createPhotoFile, readFile } from './files';
import { simulateGestures } from './gestures';
import { simulateAndroidSoftInputMode } from './inputMode';
import type { TextMeasurer } from './layout';
import { simulateNetInfo } from './netInfo';
import { simulateNetwork } from './network';
import {
  readAndDeleteAppStartOptions,
  saveOptionsForNextAppStart,
  type AppStartOptions,
} from './nextStart';
import { pause, process, setTimeout } from './node';
import { simulateReactNative, type Platform } from './reactNative';
import { simulateReanimated } from './reanimated';
import { createOfflineFailure, request } from './request';
import { simulateScreen } from './screen';
import { simulateAnimationThread } from './worklets';
import { createLayoutNodeFactory } from './yoga';
import type { NativeValue } from './NativeValue';

export interface PhoneOptions {
  platform: Platform;
  /** The path of the phone's bundle, written by `expo export --no-bytecode`. */
  bundle: string;
  /** The real address of the backend, which replaces the placeholder in the bundle. */
  backendUrl: string;
  /** The path of the project's `node_modules`. */
  modules: string;
  /** The folder for the phone's files. Passing the same folder again simulates a cold start. */
  folder: string;
  appConfig: object;
  /** Measures texts. By default, sizes are estimated. */
  measureText?: TextMeasurer;
  /**
   * Called for each uncaught or reported error of the app, and each time the app does something
   * that would fail on a real phone.
   */
  onProblem: (problem: string) => void;
  log?: (level: string, text: string) => void;
}

/** Runs the garbage collector, which also frees the native objects of unused JavaScript objects. */
async function collectGarbage(): Promise<void> {
  v8.setFlagsFromString('--expose_gc');
  const collect = vm.runInNewContext('gc') as () => void;
  for (let i = 0; i < 5; i += 1) {
    collect();
    await pause(200);
  }
}

/**
 * Returns the stack trace of an error. Does not use `instanceof Error`, because errors of
 * Reanimated's runtime are instances of another class.
 */
const describeError = (error: unknown): string =>
  (error as Error | undefined)?.stack ?? String(error);

export async function startPhone(options: PhoneOptions) {
  const { platform, folder, backendUrl, onProblem, log = () => undefined } = options;
  const { loadYoga } = await import('yoga-layout/load');
  const callable = new Map<string, () => NativeValue>();
  const call = (module: string, name: string, ...args: unknown[]) =>
    callable.get(module)!()[name](...args);
  const emit = (event: string, payload: unknown) => {
    if (event === 'KeyboardController::keyboardWillShow') inputMode.check();
    if (event === 'phone:error') onProblem(`exception: ${JSON.stringify(payload).slice(0, 1500)}`);
    else call('RCTDeviceEventEmitter', 'emit', event, payload);
  };
  const inputMode = simulateAndroidSoftInputMode(platform, options.appConfig, onProblem);
  const resolveUrl = (url: string) =>
    url
      .replace(BACKEND_URL_PLACEHOLDER, backendUrl)
      .replace(/^ws:\/\/backend\.phone/, backendUrl.replace('http', 'ws'));
  const start = readAndDeleteAppStartOptions(folder);
  const sendRequest: typeof request = (input) =>
    start.isOffline ? createOfflineFailure() : request({ ...input, url: resolveUrl(input.url) });

  const yoga = createLayoutNodeFactory(await loadYoga());
  const screen = simulateScreen({ ...options, yoga, emit });
  const alerts = simulateAlerts();
  const gestures = simulateGestures(screen, platform, emit);
  const report = (error: unknown) => onProblem(`animation: ${describeError(error)}`);
  const worklets = simulateAnimationThread({ report, screen });
  const network = simulateNetwork({ platform, emit, readFile, request: sendRequest, resolveUrl });
  const nativeModules: Record<string, object> = {
    ...simulateReactNative(platform, emit, () => createPhotoFile(folder)),
    RNCNetInfo: simulateNetInfo(platform, emit, start),
    ...network.modules,
    ...alerts.modules,
    NativeDOMCxx: screen.dom,
    RNGestureHandlerModule: gestures.module,
    WorkletsModule: {
      installTurboModule: () =>
        void Object.assign(globalThis, { __workletsModuleProxy: worklets.host }),
      start: () => undefined,
    },
  };
  Object.assign(nativeModules.KeyboardController!, inputMode.module, {
    dismiss: () => void screen.keyboard.close(),
  });
  const expo = simulateExpo({
    ...options,
    request: sendRequest,
    start,
    isModalClosing: screen.dialogs.isAnyClosing,
  });

  Object.assign(nativeModules.IntentAndroid!, { getInitialURL: async () => start.link ?? null });

  const source = fs.readFileSync(options.bundle, 'utf8');
  process.on('uncaughtException', (error) => onProblem(`uncaught: ${describeError(error)}`));
  process.on('unhandledRejection', (error) => onProblem(`unhandled: ${describeError(error)}`));
  const { settle } = makeNodeGlobalsMatchPhone((level, words) =>
    log(
      level,
      words.map((word) => (typeof word === 'string' ? word : describeError(word))).join(' '),
    ),
  );
  Object.assign(globalThis, {
    RN$Bridgeless: true,
    RN$registerCallableModule: (name: string, make: () => object) => callable.set(name, make),
    RN$handleException: (error: unknown, isFatal: boolean) => {
      // Network errors are expected while the journey simulates a broken connection.
      const isOfflineExpected = start.isOffline || network.areResponsesStopped();
      if (!isFatal && isOfflineExpected && /AxiosError/.test(describeError(error))) return true;
      onProblem(`${isFatal ? 'fatal' : 'exception'}: ${describeError(error)}`);
      return true;
    },
    nativeFabricUIManager: screen.manager,
    nativeModuleProxy: new Proxy({}, { get: (_, name) => nativeModules[String(name)] ?? null }),
    __nativeComponentRegistry__hasComponent: () => true,
    // React Native's functions for views of its old architecture. The app has no such views, so the
    // results are empty.
    RN$LegacyInterop_UIManager_getConstants: () => ({}),
    RN$LegacyInterop_UIManager_getConstantsForViewManager: () => null,
    RN$LegacyInterop_UIManager_getDefaultEventTypes: () => [],
    expo: expo.global,
    // Marks this JavaScript runtime as React Native's main runtime. Reanimated runs animations in a
    // second runtime.
    __RUNTIME_KIND: 1,
    _WORKLET: false,
    _IS_FABRIC: true,
    __reanimatedModuleProxy: simulateReanimated(screen, worklets),
  });

  const run = () => {
    vm.runInThisContext(source, { filename: path.basename(options.bundle) });
    call('AppRegistry', 'runApplication', 'main', { rootTag: 11, initialProps: {}, fabric: true });
  };
  return {
    platform,
    run,
    screen,
    alerts,
    gestures,
    settle,
    audio: expo.audio,
    interruptDownloads: expo.interruptDownloads,
    stopResponses: network.stopResponses,
    endAppWhileAlbumIsOpen: expo.endAppWhileAlbumIsOpen,
    barIconStyle: expo.barIconStyle,
    planNextStart: (plan: AppStartOptions) => saveOptionsForNextAppStart(folder, plan),
    collectGarbage,
    emit,
    /** Opens a deep link, as another app would. */
    openUrl: (url: string) => emit('url', { url }),
    /** Switches to another app for this many milliseconds. */
    leave: async (time: number) => {
      emit('appStateDidChange', { app_state: 'background' });
      await new Promise<void>((done) => setTimeout(done, time));
      emit('appStateDidChange', { app_state: 'active' });
    },
  };
}

export type SimulatedPhone = Awaited<ReturnType<typeof startPhone>>;
