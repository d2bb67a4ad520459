/* The environment of all tests of the app. */

// Without this flag, React's test renderer logs a deprecation warning.
Object.assign(globalThis, { IS_REACT_NATIVE_TEST_ENVIRONMENT: true });

// Define `localStorage` and `sessionStorage`, which React Native and older versions of Node lack.
for (const name of ['localStorage', 'sessionStorage'] as const) {
  if (typeof globalThis[name] !== 'undefined') continue;
  const entries = new Map<string, string>();
  const storage: Storage = {
    get length() {
      return entries.size;
    },
    key: (index) => [...entries.keys()][index] ?? null,
    getItem: (key) => entries.get(key) ?? null,
    setItem: (key, value) => void entries.set(key, String(value)),
    removeItem: (key) => void entries.delete(key),
    clear: () => entries.clear(),
  };
  Object.defineProperty(globalThis, name, { value: storage, configurable: true });
}

// Replace toasts with mock functions, so that tests can check them without rendering.
jest.mock('@backpackapp-io/react-native-toast/lib/commonjs/headless', () => ({
  toast: Object.assign(jest.fn(), {
    success: jest.fn(),
    error: jest.fn(),
    loading: jest.fn(),
    dismiss: jest.fn(),
    remove: jest.fn(),
  }),
  useToaster: () => ({ toasts: [], handlers: {} }),
}));
jest.mock('expo-sqlite/localStorage/install', () => ({}));

// Mock this module, because it connects to Expo's development server, which would keep the test
// process from exiting.
jest.mock('expo/src/async-require/setup', () => ({}));
