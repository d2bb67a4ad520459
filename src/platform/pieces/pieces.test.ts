import { reloadAppAsync } from 'expo';
import { loadPiece } from './index.web';

jest.mock('expo', () => ({ reloadAppAsync: jest.fn() }));
const mockFetch = jest.fn();
Object.assign(globalThis, { fetch: mockFetch });

const pageOf = (script: string) =>
  `<html><body><script src="${script}" defer></script></body></html>`;
const gone = Object.assign(new Error('Loading module failed'), { name: 'AsyncRequireError' });

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  sessionStorage.clear();
  document.body.innerHTML = '<script src="/entry-1.js"></script>';
});
afterEach(() => jest.useRealTimers());

/** Loads a piece that is missing `failures` times. */
async function load(failures: number) {
  const read = jest.fn(async () => 'piece');
  for (let i = 0; i < failures; i += 1) read.mockRejectedValueOnce(gone);
  const loading = loadPiece(read);
  await jest.advanceTimersByTimeAsync(failures * 2000);
  return loading;
}

test('a piece is waited for while the network is away', async () => {
  mockFetch.mockRejectedValueOnce(new TypeError('offline'));
  mockFetch.mockResolvedValue({ text: async () => pageOf('/entry-1.js') });
  expect(await load(3)).toBe('piece');
  expect(reloadAppAsync).not.toHaveBeenCalled();
});

test('a page that has outlived its release reloads once for each new one', async () => {
  mockFetch.mockResolvedValue({ text: async () => pageOf('/entry-2.js') });
  await load(3);
  expect(reloadAppAsync).toHaveBeenCalledTimes(1);
  mockFetch.mockResolvedValue({ text: async () => pageOf('/entry-3.js') });
  await load(2);
  expect(reloadAppAsync).toHaveBeenCalledTimes(2);
});

test('a piece that is broken in itself is not loaded again', async () => {
  mockFetch.mockResolvedValue({ text: async () => pageOf('/entry-1.js') });
  const read = jest.fn().mockRejectedValue(new SyntaxError('broken'));
  await expect(loadPiece(read)).rejects.toThrow('broken');
  expect(read).toHaveBeenCalledTimes(1);
});

test('a script that came without its piece is asked for under another address', async () => {
  mockFetch.mockResolvedValue({ text: async () => '<html>Welcome to our Wi-Fi</html>' });
  const loadScript = jest.fn(async (_path: string) => undefined);
  const bundler = Object.assign(globalThis, { __loadBundleAsync: loadScript });
  const read = jest.fn(async () => {
    await bundler.__loadBundleAsync('/ja.js');
    throw new Error('Requiring unknown module');
  });
  for (let i = 0; i < 2; i += 1) await expect(loadPiece(read)).rejects.toThrow('unknown');
  expect(loadScript.mock.calls).toEqual([['/ja.js'], [expect.stringMatching(/^\/ja\.js\?\d+$/)]]);
});
