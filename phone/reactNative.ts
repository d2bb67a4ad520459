import { Buffer } from 'node:buffer';
import http from 'node:http';
import { INSETS, SIZE } from './screen';
import type { Any } from './Any';

export type Platform = 'android' | 'ios';
export type Emit = (event: string, payload: unknown) => void;

export interface Reply {
  status: number;
  headers: [string, string][];
  body: Buffer;
}

export interface Ask {
  method: string;
  url: string;
  headers: [string, string][];
  body?: Buffer;
}

const cookies = new Map<string, string>();

/** The phone's network: cookies are kept, as the system does. */
export function request({ method, url, headers, body }: Ask) {
  let ending: http.ClientRequest | undefined;
  const reply = new Promise<Reply>((resolve, reject) => {
    const sent = http.request(url, { method }, (answer) => {
      const parts: Buffer[] = [];
      answer.on('data', (part: Buffer) => parts.push(part));
      answer.on('error', reject);
      answer.on('end', () => {
        for (const cookie of answer.headers['set-cookie'] ?? []) {
          const [pair = ''] = cookie.split(';');
          cookies.set(pair.slice(0, pair.indexOf('=')), pair);
        }
        const received = Object.entries(answer.headers).map(([name, value]): [string, string] => [
          name,
          String(value),
        ]);
        resolve({ status: answer.statusCode ?? 0, headers: received, body: Buffer.concat(parts) });
      });
    });
    ending = sent;
    sent.on('error', reject);
    for (const [name, value] of headers) sent.setHeader(name, value);
    if (cookies.size > 0) sent.setHeader('cookie', [...cookies.values()].join('; '));
    sent.end(body);
  });
  return { reply, cancel: () => void ending?.destroy(new Error('canceled')) };
}

interface Part {
  headers: Record<string, string> | [string, string][];
  string?: string;
  uri?: string;
}

/** What React Native's own modules answer. */
export function createReactNative(
  platform: Platform,
  emit: Emit,
  readFile: (uri: string) => Buffer,
  takePhoto: () => string,
  network: typeof request,
) {
  const display = { ...SIZE, scale: 3, fontScale: 1, densityDpi: 480 };
  const version = { major: 0, minor: 85, patch: 3, prerelease: null };
  const blobs = new Map<string, Buffer>();
  const running = new Map<number, () => void>();
  let lastRequest = 0;

  function toBody(data: Any, headers: [string, string][]): Buffer | undefined {
    if (typeof data?.string === 'string') return Buffer.from(data.string);
    if (data?.base64) return Buffer.from(data.base64, 'base64');
    if (data?.uri) return readFile(data.uri);
    if (data?.blob) return blobs.get(data.blob.blobId);
    if (!data?.formData) return undefined;
    const border = 'phone-form-border';
    const parts = (data.formData as Part[]).flatMap((part) => {
      const list = Array.isArray(part.headers) ? part.headers : Object.entries(part.headers);
      const head = list.map(([name, value]) => `${name}: ${value}\r\n`).join('');
      const content = part.uri ? readFile(part.uri) : Buffer.from(part.string ?? '');
      return [Buffer.from(`--${border}\r\n${head}\r\n`), content, Buffer.from('\r\n')];
    });
    const rest = headers.filter(([name]) => name.toLowerCase() !== 'content-type');
    headers.splice(0, headers.length, ...rest, [
      'content-type',
      `multipart/form-data; boundary=${border}`,
    ]);
    return Buffer.concat([...parts, Buffer.from(`--${border}--\r\n`)]);
  }

  async function sendRequest(
    id: number,
    method: string,
    url: string,
    given: object,
    data: unknown,
    type: string,
  ) {
    const headers = (Array.isArray(given) ? [...given] : Object.entries(given)) as [
      string,
      string,
    ][];
    running.set(id, quiet);
    try {
      const { reply, cancel } = network({ method, url, headers, body: toBody(data, headers) });
      running.set(id, cancel);
      const { status, headers: received, body } = await reply;
      emit('didReceiveNetworkResponse', [id, status, Object.fromEntries(received), url]);
      if (type === 'blob') {
        const blobId = `blob-${id}`;
        blobs.set(blobId, body);
        emit('didReceiveNetworkData', [id, { blobId, offset: 0, size: body.length }]);
      } else {
        emit('didReceiveNetworkData', [id, body.toString(type === 'base64' ? 'base64' : 'utf8')]);
      }
      emit('didCompleteNetworkResponse', [id, null, false]);
    } catch (error) {
      if (running.has(id)) emit('didCompleteNetworkResponse', [id, String(error), false]);
    } finally {
      running.delete(id);
    }
  }

  /** Animations end when their time is over; nobody sees them move. */
  function createAnimations(): object {
    const values = new Map<number, number>();
    const ends = new Map<number, (result: object) => void>();
    const finish = (id: number, finished: boolean, value = 0) => {
      const end = ends.get(id);
      ends.delete(id);
      end?.({ finished, value });
    };
    const calls: Record<string, (...args: Any[]) => unknown> = {
      ...listened,
      createAnimatedNode: (tag: number, { value = 0 }) => void values.set(tag, value),
      setAnimatedNodeValue: (tag: number, value: number) => void values.set(tag, value),
      getValue: (tag: number, answer: (value: number) => void) => answer(values.get(tag) ?? 0),
      startAnimatingNode: (id: number, tag: number, config: Any, end: (result: object) => void) => {
        const { frames, toValue, iterations = 1 } = config;
        ends.set(id, end);
        if (iterations === -1) return;
        setTimeout(
          () => {
            values.set(tag, toValue ?? 0);
            finish(id, true, toValue);
          },
          ((frames?.length ?? 20) * iterations * 1000) / 60,
        );
      },
      stopAnimation: (id: number) => finish(id, false),
    };
    return new Proxy(calls, {
      get: (_, name) =>
        name === 'queueAndExecuteBatchedOperations' ? undefined : (calls[String(name)] ?? quiet),
    });
  }

  const quiet = () => undefined;
  /** Questions to which the answer is no. */
  const answering = (names: string[]) =>
    Object.fromEntries(
      names.map((name) => [name, (answer: (is: boolean) => void) => answer(false)]),
    );
  const constants = (values: object) => ({ getConstants: () => values });
  const listened = { addListener: quiet, removeListeners: quiet };
  const animations = createAnimations();
  let colorScheme = 'light';
  const modules: Record<string, object> = {
    NativeAnimatedModule: animations,
    NativeAnimatedTurboModule: animations,
    PlatformConstants: constants({
      isTesting: false,
      reactNativeVersion: version,
      ...(platform === 'ios'
        ? {
            forceTouchAvailable: false,
            osVersion: '18.5',
            systemName: 'iOS',
            interfaceIdiom: 'phone',
          }
        : {
            Version: 35,
            Release: '15',
            Serial: '',
            Fingerprint: '',
            Model: 'Phone',
            uiMode: 'normal',
            Brand: '',
            Manufacturer: '',
          }),
    }),
    DeviceInfo: constants({
      isEdgeToEdge: true,
      Dimensions:
        platform === 'ios'
          ? { window: display, screen: display }
          : {
              windowPhysicalPixels: { ...display, width: SIZE.width * 3, height: SIZE.height * 3 },
              screenPhysicalPixels: { ...display, width: SIZE.width * 3, height: SIZE.height * 3 },
            },
    }),
    SourceCode: constants({ scriptURL: 'file:///phone/main.bundle' }),
    I18nManager: constants({
      isRTL: false,
      doLeftAndRightSwapInRTL: true,
      localeIdentifier: 'en_US',
    }),
    AppState: {
      ...constants({ initialAppState: 'active' }),
      ...listened,
      getCurrentAppState: quiet,
    },
    Appearance: {
      ...listened,
      getColorScheme: () => colorScheme,
      setColorScheme: (wanted: string) => {
        const before = colorScheme;
        colorScheme = wanted === 'dark' ? 'dark' : 'light';
        if (colorScheme !== before) setTimeout(() => emit('appearanceChanged', { colorScheme }), 1);
      },
    },
    StatusBarManager: {
      ...constants({ HEIGHT: 47, DEFAULT_BACKGROUND_COLOR: 0 }),
      ...listened,
      getHeight: (answer: (size: object) => void) => answer({ height: 47 }),
      setStyle: quiet,
      setHidden: quiet,
      setColor: quiet,
      setTranslucent: quiet,
      setNetworkActivityIndicatorVisible: quiet,
    },
    SettingsManager: { ...constants({ settings: {} }), setValues: quiet },
    ExceptionsManager: {
      reportException: (problem: { message: string; stack: unknown }) =>
        emit('phone:error', problem),
    },
    // Every flag as React Native itself sets it.
    NativeReactNativeFeatureFlagsCxx: {},
    NativeMicrotasksCxx: { queueMicrotask },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (call: (deadline: object) => void) =>
        setTimeout(() => call({ didTimeout: false, timeRemaining: () => 20 }), 1),
      cancelIdleCallback: clearTimeout,
    },
    Networking: {
      ...listened,
      sendRequest: (...args: Any[]) => {
        if (platform === 'android') {
          const [method, url, id, headers, data, type] = args;
          void sendRequest(id, method, url, headers, data, type);
          return;
        }
        const [query, answer] = args;
        const id = ++lastRequest;
        answer(id);
        void sendRequest(
          id,
          query.method,
          query.url,
          query.headers,
          query.data,
          query.responseType,
        );
      },
      abortRequest: (id: number) => {
        const cancel = running.get(id);
        running.delete(id);
        cancel?.();
      },
      clearCookies: (answer: (done: boolean) => void) => answer(true),
    },
    BlobModule: {
      ...constants({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'phone' }),
      addNetworkingHandler: quiet,
      addWebSocketHandler: quiet,
      removeWebSocketHandler: quiet,
      createFromParts: (parts: { type: string; data: Any }[], id: string) =>
        void blobs.set(
          id,
          Buffer.concat(
            parts.map(({ type, data }) =>
              type === 'string' ? Buffer.from(data) : (blobs.get(data.blobId) ?? Buffer.alloc(0)),
            ),
          ),
        ),
      release: (id: string) => void blobs.delete(id),
    },
    FileReaderModule: {
      readAsText: async ({ blobId }: { blobId: string }) => blobs.get(blobId)?.toString() ?? '',
      readAsDataURL: async ({ blobId, type }: { blobId: string; type: string }) =>
        `data:${type};base64,${blobs.get(blobId)?.toString('base64')}`,
    },
    LinkingManager: {
      ...listened,
      getInitialURL: async () => null,
      canOpenURL: async () => true,
      openURL: async () => true,
    },
    IntentAndroid: {
      getInitialURL: async () => null,
      canOpenURL: async () => true,
      openURL: async () => true,
    },
    AccessibilityInfo: {
      ...answering(['isReduceMotionEnabled', 'isInvertColorsEnabled', 'isHighTextContrastEnabled']),
      ...answering([
        'isGrayscaleEnabled',
        'isTouchExplorationEnabled',
        'isAccessibilityServiceEnabled',
      ]),
      setAccessibilityFocus: quiet,
      announceForAccessibility: quiet,
    },
    AccessibilityManager: {
      ...listened,
      ...answering(
        ['BoldText', 'Grayscale', 'InvertColors', 'ReduceMotion', 'DarkerSystemColors', 'VoiceOver']
          .concat('PrefersCrossFadeTransitions', 'ReduceTransparency')
          .map((name) => `getCurrent${name}State`),
      ),
      setAccessibilityContentSizeMultipliers: quiet,
      setAccessibilityFocus: quiet,
      announceForAccessibility: quiet,
      announceForAccessibilityWithOptions: quiet,
    },
    KeyboardObserver: listened,
    DeviceEventManager: { invokeDefaultBackPressHandler: quiet },
    ImageLoader: {
      getSize: async () => [100, 100],
      getSizeWithHeaders: async () => ({ width: 100, height: 100 }),
      prefetchImage: async () => true,
      queryCache: async () => ({}),
    },
    Vibration: {
      vibrate: quiet,
      vibrateByPattern: quiet,
      cancel: quiet,
    },
    AlertManager: { alertWithArgs: quiet },
    DialogManagerAndroid: {
      ...constants({
        buttonClicked: 'buttonClicked',
        dismissed: 'dismissed',
        buttonPositive: -1,
        buttonNegative: -2,
        buttonNeutral: -3,
      }),
      showAlert: quiet,
    },
    WebSocketModule: {
      ...listened,
      connect: quiet,
      send: quiet,
      close: quiet,
      ping: quiet,
      sendBinary: quiet,
    },

    // Libraries beside React Native.
    RNCSafeAreaContext: constants({
      initialWindowMetrics: {
        insets: INSETS,
        frame: { x: 0, y: 0, ...SIZE },
      },
    }),
    RNGestureHandlerModule: {
      install: () => true,
      createGestureHandler: quiet,
      attachGestureHandler: quiet,
      updateGestureHandler: quiet,
      setGestureHandlerConfig: quiet,
      configureRelations: quiet,
      dropGestureHandler: quiet,
      flushOperations: quiet,
      handleSetJSResponder: quiet,
      handleClearJSResponder: quiet,
    },
    KeyboardController: {
      ...constants({}),
      ...listened,
      setInputMode: quiet,
      setDefaultMode: quiet,
      preload: quiet,
      dismiss: quiet,
      setFocusTo: quiet,
      viewPositionInWindow: async () => ({ x: 0, y: 0, width: 0, height: 0 }),
    },
    RNCNetInfo: {
      ...listened,
      configure: quiet,
      getCurrentState: async () => ({
        type: 'wifi',
        isConnected: true,
        isInternetReachable: true,
        details: {},
      }),
    },
    RNSModule: {},
    RNGoogleSignin: { ...constants({}), configure: async () => null, signOut: async () => null },
    RNCWebViewModule: {
      isFileUploadSupported: async () => true,
      shouldStartLoadWithLockIdentifier: quiet,
    },
    RNSVGSvgViewModule: {},
    RNSVGRenderableModule: {},
    RNViewShot: { captureRef: async () => takePhoto(), releaseCapture: quiet },
  };
  return modules;
}
