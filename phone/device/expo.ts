import crypto from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { readNativeModuleExports, type NativeModuleExports } from './definitions';
import { simulatePhotoAlbum } from './album';
import { simulateAudio } from './audio';
import { simulateFetch } from './fetch';
import { simulateFileSystem } from './files';
import type { AppStartOptions } from './nextStart';
import type { Platform } from './reactNative';
import type { SendRequest } from './request';
import {
  SimulatedExpoEventEmitter,
  SimulatedExpoNativeModule,
  SimulatedExpoSharedObject,
  SimulatedExpoSharedRef,
} from './sharedObjects';
import { corruptDatabasePage, simulateSqlite } from './sqlite';
import { simulatedTextFieldModule } from './typing';

interface SimulatedExpoOptions {
  platform: Platform;
  /** The path of the project's `node_modules`. */
  modules: string;
  /** The folder for the phone's files. */
  folder: string;
  /** The app's configuration, as the build stores it. */
  appConfig: object;
  request: SendRequest;
  start: AppStartOptions;
  /**
   * Whether a modal of the app is still closing. During this time, iPhones cannot open the photo
   * album.
   */
  isModalClosing: () => boolean;
  onProblem: (problem: string) => void;
}

export function simulateExpo(options: SimulatedExpoOptions) {
  const { platform, modules, folder, appConfig, request, start, onProblem } = options;
  const definitions = readNativeModuleExports(modules, platform);
  const inFolder = (name: string) => {
    const subfolder = path.join(folder, name);
    fs.mkdirSync(subfolder, { recursive: true });
    return subfolder;
  };
  const [documents, cache] = [inFolder('documents'), inFolder('cache')];
  const files = simulateFileSystem(documents, cache, request);
  const audio = simulateAudio({ platform, folder: cache, onProblem });
  const fonts: string[] = [];

  if (start.corruptPage) {
    corruptDatabasePage(path.join(documents!, 'SQLite/ExpoSQLiteStorage'), start.corruptPage);
  }

  const album = simulatePhotoAlbum(options);
  /** Style of the icons in Android's navigation bar: light or dark. */
  let barIconStyle = '';

  const customModules: Record<string, object> = {
    ExponentConstants: {
      manifest: platform === 'android' ? JSON.stringify(appConfig) : appConfig,
      appOwnership: null,
      executionEnvironment: 'bare',
      statusBarHeight: 47,
      sessionId: crypto.randomUUID(),
      systemFonts: [],
      platform: { [platform]: {} },
    },
    OmbrinDistributionChannel: { channel: 'overseas' },
    OmbrinTyping: simulatedTextFieldModule,
    ExpoSQLite: simulateSqlite(SimulatedExpoSharedObject, inFolder('documents/SQLite'), platform),
    ExpoFetchModule: simulateFetch(request),
    ExpoAudio: audio.module,
    OmbrinCallSound: audio.callSound,
    ExpoFontLoader: {
      getLoadedFonts: () => fonts,
      loadAsync: async (name: string) => void fonts.push(name),
    },
    ExpoAsset: { downloadAsync: async (url: string) => url },
    ExpoLocalization: {
      getLocales: () => [
        {
          languageTag: 'en-US',
          languageCode: 'en',
          languageScriptCode: null,
          regionCode: 'US',
          languageRegionCode: 'US',
          textDirection: 'ltr',
          currencyCode: 'USD',
          currencySymbol: '$',
          decimalSeparator: '.',
          digitGroupingSeparator: ',',
          measurementSystem: 'us',
          temperatureUnit: 'fahrenheit',
        },
      ],
      getCalendars: () => [
        { calendar: 'gregory', timeZone: 'UTC', uses24hourClock: true, firstWeekday: 1 },
      ],
    },
    ExpoDevice: {
      isDevice: true,
      brand: 'Phone',
      modelName: 'Phone',
      osName: platform,
      osVersion: '15',
      deviceType: 1,
    },
    ExpoCrypto: {
      randomUUID: () => crypto.randomUUID(),
      getRandomValues: (target: Uint8Array) => void crypto.randomFillSync(target),
      getRandomBytes: (size: number) => new Uint8Array(crypto.randomBytes(size)),
      digestString: (name: string, text: string) => digest(name, text),
      digestStringAsync: async (name: string, text: string) => digest(name, text),
    },
    ...album.modules,
    ExpoNavigationBar: { setStyle: async (style: string) => void (barIconStyle = style) },
    ExpoLinking: { getLinkingURL: () => start.link ?? null, clearInitialURL: () => undefined },
    ExpoUpdates: {
      isEnabled: false,
      isEmbeddedLaunch: true,
      isEmergencyLaunch: false,
      channel: '',
      runtimeVersion: '1.5.0',
      isUsingEmbeddedAssets: true,
      initialContext: {},
      shouldDeferToNativeForAPIMethodAvailabilityInDevelopment: false,
    },
    ExponentFileSystem: files.module,
  };

  const digest = (name: string, text: string) =>
    crypto.createHash(name.replace('-', '')).update(text).digest('hex');

  const createdModules = new Map<string, object>();
  function getModule(name: string): object | undefined {
    const definition = definitions.get(name);
    if (!definition && !customModules[name]) return undefined;
    const known = createdModules.get(name);
    if (known) return known;
    const module = Object.assign(
      new SimulatedExpoNativeModule(),
      createNoopModule(definition),
      customModules[name],
    );
    createdModules.set(name, module);
    return module;
  }

  const global = {
    EventEmitter: SimulatedExpoEventEmitter,
    NativeModule: SimulatedExpoNativeModule,
    SharedObject: SimulatedExpoSharedObject,
    SharedRef: SimulatedExpoSharedRef,
    modules: new Proxy(
      {},
      {
        get: (_, name) => getModule(String(name)),
        has: (_, name) => definitions.has(String(name)),
      },
    ),
    uuidv4: () => crypto.randomUUID(),
    getViewConfig: (name: string) => {
      const definition = definitions.get(name);
      if (!definition) return null;
      const events = [...definition.events];
      return {
        validAttributes: Object.fromEntries(
          [...definition.props, ...events].map((prop) => [prop, true]),
        ),
        directEventTypes: Object.fromEntries(
          events.map((event) => [`top${event.slice(2)}`, { registrationName: event }]),
        ),
      };
    },
    reloadAppAsync: async () => undefined,
    cacheDir: files.module.cacheDirectory,
    documentsDir: files.module.documentDirectory,
    installOnUIRuntime: () => undefined,
  };
  return {
    global,
    audio,
    interruptDownloads: files.interruptDownloads,
    endAppWhileAlbumIsOpen: album.endApp,
    barIconStyle: () => barIconStyle,
  };
}

const GRANTED_PERMISSION = {
  status: 'granted',
  granted: true,
  canAskAgain: true,
  expires: 'never',
};

/** Returns a native module whose functions and classes do nothing. */
function createNoopModule(definition?: NativeModuleExports): object {
  const noopModule: Record<string, unknown> = {};
  definition?.classes.forEach((name) => {
    class EmptyClass extends SimulatedExpoSharedObject {}
    for (const call of definition.functions) {
      Object.defineProperty(EmptyClass.prototype, call, { value: () => undefined, writable: true });
    }
    for (const call of definition.asyncFunctions) {
      Object.defineProperty(EmptyClass.prototype, call, {
        value: async () => undefined,
        writable: true,
      });
    }
    noopModule[name] = EmptyClass;
  });
  definition?.functions.forEach((name) => (noopModule[name] = () => undefined));
  definition?.asyncFunctions.forEach((name) => {
    noopModule[name] = async () => (/permission/i.test(name) ? GRANTED_PERMISSION : undefined);
  });
  return noopModule;
}
