/*
 * Tests the browser version of the chunk loader together with its reload check and cache bypass.
 * `mockFetch` plays the server's start page, whose script is compared with the one in the test
 * document, and `read` plays the dynamic import. `reloadAppAsync` is a mock that leaves the page
 * in place, so the retry loop continues after a reload and the calls can be counted.
 */
import { reloadAppAsync } from 'expo';
import { importCodeChunkWithRetry } from './index.web';

jest.mock('expo', () => ({ reloadAppAsync: jest.fn() }));
const mockFetch = jest.fn();
Object.assign(globalThis, { fetch: mockFetch });

const createPage = (script: string, status = 200) => ({
  ok: status < 400,
  status,
  text: async () => `<html><body><script src="${script}" defer></script></body></html>`,
});
/**
 * The loader recognizes a network error only by this `name`. An error with another name ends the
 * retries.
 */
const networkError = Object.assign(new Error('Loading module failed'), {
  name: 'AsyncRequireError',
});

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  // The URL that caused the last reload is stored here and would suppress a reload in a later
  // test.
  sessionStorage.clear();
  document.body.innerHTML = '<script src="/entry-1.js"></script>';
});
afterEach(() => jest.useRealTimers());

/** Loads a part of the app. The first `failures` requests fail. */
async function loadAfterFailures(failures: number) {
  const read = jest.fn(async () => 'piece');
  for (let i = 0; i < failures; i += 1) read.mockRejectedValueOnce(networkError);
  const loading = importCodeChunkWithRetry(read);
  // Each failure is followed by a delay of 2000 ms. With 3 failures, the attempts run at 0, 2000,
  // 4000 and 6000 ms, and the last one succeeds.
  await jest.advanceTimersByTimeAsync(failures * 2000);
  return loading;
}

test('a piece is requested again until the network is back', async () => {
  // The first reload check fails as well, which must not stop the retries.
  mockFetch.mockRejectedValueOnce(new TypeError('offline'));
  mockFetch.mockResolvedValue(createPage('/entry-1.js'));
  expect(await loadAfterFailures(3)).toBe('piece');
  expect(reloadAppAsync).not.toHaveBeenCalled();
});

test('an outdated page reloads once for each new release', async () => {
  mockFetch.mockResolvedValue(createPage('/entry-2.js'));
  // The first failure stores `/entry-2.js` and reloads. The other two find the same URL in the
  // session storage and do not. `/entry-3.js` then differs from the stored URL, which allows one
  // more reload.
  await loadAfterFailures(3);
  expect(reloadAppAsync).toHaveBeenCalledTimes(1);
  mockFetch.mockResolvedValue(createPage('/entry-3.js'));
  await loadAfterFailures(2);
  expect(reloadAppAsync).toHaveBeenCalledTimes(2);
});

// All three pages contain an unfamiliar script, so only the status decides. 511 is the one error
// status that may reload.
test.each([
  ['of an unavailable server', 502, 0],
  ['of a server that refuses too many requests', 429, 0],
  ['of a Wi-Fi that requires a login', 511, 1],
])('the error page %s (%i) causes %i reloads', async (_, status, reloadCount) => {
  mockFetch.mockResolvedValue(createPage('/error-page.js', status));
  expect(await loadAfterFailures(1)).toBe('piece');
  expect(reloadAppAsync).toHaveBeenCalledTimes(reloadCount);
});

test('a piece that fails after it was loaded is not requested again', async () => {
  mockFetch.mockResolvedValue(createPage('/entry-1.js'));
  const read = jest.fn().mockRejectedValue(new SyntaxError('broken'));
  await expect(importCodeChunkWithRetry(read)).rejects.toThrow('broken');
  expect(read).toHaveBeenCalledTimes(1);
});

test('a script without its piece is requested with another address the next time', async () => {
  // This page has no script, so it does not count as a new release.
  mockFetch.mockResolvedValue({ ok: true, text: async () => '<html>Welcome to our Wi-Fi</html>' });
  const loadScript = jest.fn(async (_path: string) => undefined);
  const bundler = Object.assign(globalThis, { __loadBundleAsync: loadScript });
  const read = jest.fn(async () => {
    // Looks up the loader on the global object at each call, so the second attempt gets the
    // replacement that `bypassScriptCache` installed after the first failure.
    await bundler.__loadBundleAsync('/ja.js');
    throw new Error('Requiring unknown module');
  });
  for (let i = 0; i < 2; i += 1)
    await expect(importCodeChunkWithRetry(read)).rejects.toThrow('unknown');
  expect(loadScript.mock.calls).toEqual([['/ja.js'], [expect.stringMatching(/^\/ja\.js\?\d+$/)]]);
});
