import { APP_CONFIG } from '@/core/app';
import { getChangelog, getLatestVersion } from '@/core/remote-config';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { findChangelog } from './findChangelog';
import { findForcedUpdate } from './findForcedUpdate';

jest.mock('@/core/remote-config', () => ({ getChangelog: jest.fn(), getLatestVersion: jest.fn() }));

const OWN = APP_CONFIG.version;
const NEWER = '999.0.0';
const description = { title: 'New', content: 'Much', link: '' };
const HOUR = 3_600_000;

beforeEach(() => SyncStorage.removeItem(STORAGE_KEYS.APP_CHANGELOG));

test.each([
  ['this version', { version: OWN }, false],
  ['none', { version: '' }, false],
  ['a forced one', { version: NEWER, forceUpdate: true }, false],
  ['a newer one', { version: NEWER }, true],
])('%s: whether the user is told', async (_, changelog, isTold) => {
  jest.mocked(getChangelog).mockResolvedValue({ forceUpdate: false, description, ...changelog });
  expect(Boolean(await findChangelog())).toBe(isTold);
  // Only what was told uses up the day.
  expect(Boolean(SyncStorage.getItem(STORAGE_KEYS.APP_CHANGELOG))).toBe(isTold);
});

test('a newer version is told of once a day, with a link that leads somewhere', async () => {
  jest.useFakeTimers({ now: 0 });
  jest.setSystemTime(new Date('2026-03-01T12:00:00'));
  jest.mocked(getChangelog).mockResolvedValue({ version: NEWER, forceUpdate: false, description });
  expect(await findChangelog()).toMatchObject({
    title: 'New',
    link: expect.stringContaining('?utm_source=app&utm_campaign=version_update'),
  });
  jest.setSystemTime(Date.now() + 23 * HOUR);
  expect(await findChangelog()).toBeUndefined();
  jest.setSystemTime(Date.now() + HOUR);
  expect(await findChangelog()).toBeDefined();
  jest.useRealTimers();
});

test('a version out of use says so in its own words; without an answer nobody is locked out', async () => {
  jest.mocked(getLatestVersion).mockResolvedValueOnce({ version: NEWER });
  expect((await findForcedUpdate())?.content).toContain('Ombrin');
  jest.mocked(getLatestVersion).mockResolvedValueOnce({ version: OWN });
  expect(await findForcedUpdate()).toBeUndefined();
  jest.mocked(getLatestVersion).mockRejectedValueOnce(new Error('offline'));
  expect(await findForcedUpdate()).toBeUndefined();
});
