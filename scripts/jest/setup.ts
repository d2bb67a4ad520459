/** What every test of the app finds ready. */

// Phones and Node have no key-value stores of their own.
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

// The library draws; tests ask what was said.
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
