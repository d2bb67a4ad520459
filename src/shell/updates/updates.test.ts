import { APP_CONFIG } from '@/core/app';
import { getChangelog, getLatestVersion } from '@/core/remote-config';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { findOptionalUpdate } from './findOptionalUpdate';
import { findForcedUpdate } from './findForcedUpdate';

jest.mock('@/core/remote-config', () => ({ getChangelog: jest.fn(), getLatestVersion: jest.fn() }));

const CURRENT_VERSION = APP_CONFIG.version;
const NEWER_VERSION = '999.0.0';
const description = { title: 'New', content: 'Much', link: '' };
const HOUR_MS = 3_600_000;

beforeEach(() => SyncStorage.removeItem(STORAGE_KEYS.APP_CHANGELOG));

test.each([
  ['this version', { version: CURRENT_VERSION, forceUpdate: false }, false],
  ['no version', { version: '', forceUpdate: false }, false],
  ['a required update', { version: NEWER_VERSION, forceUpdate: true }, false],
  ['an optional update', { version: NEWER_VERSION, forceUpdate: false }, true],
])('the changelog of %s: shown is %s', async (_, changelog, isShown) => {
  jest.mocked(getChangelog).mockResolvedValue({ description, ...changelog });
  expect(Boolean(await findOptionalUpdate())).toBe(isShown);
  // The app must store the current time only when it shows an update. Otherwise, the next update
  // would stay hidden for 24 hours.
  expect(Boolean(SyncStorage.getItem(STORAGE_KEYS.APP_CHANGELOG))).toBe(isShown);
});

test('an optional update is shown once in 24 hours, with a default link', async () => {
  jest.useFakeTimers({ now: 0 });
  jest.setSystemTime(new Date('2026-03-01T12:00:00'));
  jest
    .mocked(getChangelog)
    .mockResolvedValue({ version: NEWER_VERSION, forceUpdate: false, description });
  expect(await findOptionalUpdate()).toMatchObject({
    title: 'New',
    link: expect.stringContaining('?utm_source=app&utm_campaign=version_update'),
  });
  jest.setSystemTime(Date.now() + 23 * HOUR_MS);
  expect(await findOptionalUpdate()).toBeUndefined();
  jest.setSystemTime(Date.now() + HOUR_MS);
  expect(await findOptionalUpdate()).toBeDefined();
  // If the user sets the clock back, the last offer seems to be in the future. The app must still
  // offer the update.
  jest.setSystemTime(Date.now() - 48 * HOUR_MS);
  expect(await findOptionalUpdate()).toBeDefined();
  jest.useRealTimers();
});

test('an unsupported version shows its built-in texts, and works if the server cannot be reached', async () => {
  jest.mocked(getLatestVersion).mockResolvedValueOnce({ version: NEWER_VERSION });
  expect((await findForcedUpdate())?.content).toContain('Ombrin');
  jest.mocked(getLatestVersion).mockResolvedValueOnce({ version: CURRENT_VERSION });
  expect(await findForcedUpdate()).toBeUndefined();
  jest.mocked(getLatestVersion).mockRejectedValueOnce(new Error('offline'));
  expect(await findForcedUpdate()).toBeUndefined();
});
