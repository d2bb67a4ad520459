import { createAnimations } from './animations';
import { clearTimeout, process, queueMicrotask, setTimeout } from './node';
import { LETTERS } from './text';
import { INSETS, SIZE } from './View';

export type Platform = 'android' | 'ios';
export type Emit = (event: string, payload: unknown) => void;

/** Simulates React Native's own native modules. */
export function createReactNative(
  platform: Platform,
  emit: Emit,
  takePhoto: () => string,
): Record<string, object> {
  const display = { ...SIZE, scale: 3, fontScale: LETTERS, densityDpi: 480 };
  const version = { major: 0, minor: 86, patch: 3, prerelease: null };
  const quiet = () => undefined;
  /** Creates functions that resolve to false. */
  const answering = (names: string[]) =>
    Object.fromEntries(
      names.map((name) => [name, (answer: (is: boolean) => void) => answer(false)]),
    );
  const constants = (values: object) => ({ getConstants: () => values });
  const listened = { addListener: quiet, removeListeners: quiet };
  const animations = createAnimations();
  /** The system's color scheme. */
  const systemScheme = process.env.DARK ? 'dark' : 'light';
  let colorScheme = systemScheme;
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
        colorScheme = wanted === 'dark' || wanted === 'light' ? wanted : systemScheme;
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
    // An empty module, so that each feature flag keeps its default.
    NativeReactNativeFeatureFlagsCxx: {},
    NativeMicrotasksCxx: { queueMicrotask },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (call: (deadline: object) => void) =>
        setTimeout(() => call({ didTimeout: false, timeRemaining: () => 20 }), 1),
      cancelIdleCallback: clearTimeout,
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
      getSize: async () => (platform === 'ios' ? [100, 100] : { width: 100, height: 100 }),
      getSizeWithHeaders: async () => ({ width: 100, height: 100 }),
      prefetchImage: async () => true,
      queryCache: async () => ({}),
    },
    Vibration: {
      vibrate: quiet,
      vibrateByPattern: quiet,
      cancel: quiet,
    },

    // Modules of other libraries.
    RNCSafeAreaContext: constants({
      initialWindowMetrics: {
        insets: INSETS,
        frame: { x: 0, y: 0, ...SIZE },
      },
    }),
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
