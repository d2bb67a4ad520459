import { simulateAnimations } from './animations';
import { clearTimeout, process, queueMicrotask, setTimeout } from './node';
import { SYSTEM_FONT_SCALE } from './measureText';
import { SAFE_AREA_INSETS, SCREEN_SIZE } from './SimulatedView';

export type Platform = 'android' | 'ios';
export type EmitEvent = (event: string, payload: unknown) => void;

/**
 * Returns replacements for the native modules of React Native and of some other libraries, by name.
 */
export function simulateReactNative(
  platform: Platform,
  emit: EmitEvent,
  takePhoto: () => string,
): Record<string, object> {
  const display = { ...SCREEN_SIZE, scale: 3, fontScale: SYSTEM_FONT_SCALE, densityDpi: 480 };
  const version = { major: 0, minor: 86, patch: 3, prerelease: null };
  const noop = () => undefined;
  /**
   * Creates native functions that answer whether a setting of the phone is on, such as "reduce
   * motion". The answer is always no.
   */
  const createFalseGetters = (names: string[]) =>
    Object.fromEntries(
      names.map((name) => [name, (answer: (is: boolean) => void) => answer(false)]),
    );
  const withConstants = (values: object) => ({ getConstants: () => values });
  const noopEmitterMethods = { addListener: noop, removeListeners: noop };
  const animations = simulateAnimations();
  const systemScheme = process.env.DARK ? 'dark' : 'light';
  let colorScheme = systemScheme;
  const modules: Record<string, object> = {
    NativeAnimatedModule: animations,
    NativeAnimatedTurboModule: animations,
    PlatformConstants: withConstants({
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
    DeviceInfo: withConstants({
      isEdgeToEdge: true,
      Dimensions:
        platform === 'ios'
          ? { window: display, screen: display }
          : {
              windowPhysicalPixels: {
                ...display,
                width: SCREEN_SIZE.width * 3,
                height: SCREEN_SIZE.height * 3,
              },
              screenPhysicalPixels: {
                ...display,
                width: SCREEN_SIZE.width * 3,
                height: SCREEN_SIZE.height * 3,
              },
            },
    }),
    SourceCode: withConstants({ scriptURL: 'file:///phone/main.bundle' }),
    I18nManager: withConstants({
      isRTL: false,
      doLeftAndRightSwapInRTL: true,
      localeIdentifier: 'en_US',
    }),
    AppState: {
      ...withConstants({ initialAppState: 'active' }),
      ...noopEmitterMethods,
      getCurrentAppState: noop,
    },
    Appearance: {
      ...noopEmitterMethods,
      getColorScheme: () => colorScheme,
      setColorScheme: (wanted: string) => {
        const before = colorScheme;
        colorScheme = wanted === 'dark' || wanted === 'light' ? wanted : systemScheme;
        if (colorScheme !== before) setTimeout(() => emit('appearanceChanged', { colorScheme }), 1);
      },
    },
    StatusBarManager: {
      ...withConstants({ HEIGHT: 47, DEFAULT_BACKGROUND_COLOR: 0 }),
      ...noopEmitterMethods,
      getHeight: (answer: (size: object) => void) => answer({ height: 47 }),
      setStyle: noop,
      setHidden: noop,
      setColor: noop,
      setTranslucent: noop,
      setNetworkActivityIndicatorVisible: noop,
    },
    SettingsManager: { ...withConstants({ settings: {} }), setValues: noop },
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
      ...noopEmitterMethods,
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
      ...createFalseGetters([
        'isReduceMotionEnabled',
        'isInvertColorsEnabled',
        'isHighTextContrastEnabled',
      ]),
      ...createFalseGetters([
        'isGrayscaleEnabled',
        'isTouchExplorationEnabled',
        'isAccessibilityServiceEnabled',
      ]),
      setAccessibilityFocus: noop,
      announceForAccessibility: noop,
    },
    AccessibilityManager: {
      ...noopEmitterMethods,
      ...createFalseGetters(
        ['BoldText', 'Grayscale', 'InvertColors', 'ReduceMotion', 'DarkerSystemColors', 'VoiceOver']
          .concat('PrefersCrossFadeTransitions', 'ReduceTransparency')
          .map((name) => `getCurrent${name}State`),
      ),
      setAccessibilityContentSizeMultipliers: noop,
      setAccessibilityFocus: noop,
      announceForAccessibility: noop,
      announceForAccessibilityWithOptions: noop,
    },
    KeyboardObserver: noopEmitterMethods,
    DeviceEventManager: { invokeDefaultBackPressHandler: noop },
    ImageLoader: {
      getSize: async () => (platform === 'ios' ? [100, 100] : { width: 100, height: 100 }),
      getSizeWithHeaders: async () => ({ width: 100, height: 100 }),
      prefetchImage: async () => true,
      queryCache: async () => ({}),
    },
    Vibration: {
      vibrate: noop,
      vibrateByPattern: noop,
      cancel: noop,
    },

    // The following native modules do not belong to React Native, but to other libraries.
    RNCSafeAreaContext: withConstants({
      initialWindowMetrics: {
        insets: SAFE_AREA_INSETS,
        frame: { x: 0, y: 0, ...SCREEN_SIZE },
      },
    }),
    KeyboardController: {
      ...withConstants({}),
      ...noopEmitterMethods,
      setInputMode: noop,
      setDefaultMode: noop,
      preload: noop,
      dismiss: noop,
      setFocusTo: noop,
      viewPositionInWindow: async () => ({ x: 0, y: 0, width: 0, height: 0 }),
    },
    RNSModule: {},
    RNGoogleSignin: {
      ...withConstants({}),
      configure: async () => null,
      signOut: async () => null,
    },
    RNCWebViewModule: {
      isFileUploadSupported: async () => true,
      shouldStartLoadWithLockIdentifier: noop,
    },
    RNSVGSvgViewModule: {},
    RNSVGRenderableModule: {},
    RNViewShot: { captureRef: async () => takePhoto(), releaseCapture: noop },
  };
  return modules;
}
