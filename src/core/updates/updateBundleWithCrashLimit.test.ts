import type { UpdateClient } from '@/platform/updates';
import { STORAGE_KEYS } from '../state/storageKeys';
import type { HotUpdateCrashRecords } from './crashRecords';
import { HotUpdateRetryLimitError, updateBundleWithCrashLimit } from './updateBundleWithCrashLimit';

const KEY = STORAGE_KEYS.HOT_UPDATE_CRASH_RECORDS;

const readRecords = () => JSON.parse(localStorage.getItem(KEY) ?? 'null') as unknown;

function clientWithCrashes(...ids: string[]): UpdateClient {
  let crashed = ids;
  return {
    getCrashHistory: () => crashed,
    clearCrashHistory() {
      crashed = [];
      return true;
    },
  } as unknown as UpdateClient;
}

const updateTo = (id: string, download: () => Promise<boolean> = async () => true) => ({
  id,
  shouldForceUpdate: false,
  download: jest.fn(download),
});

beforeEach(() => localStorage.clear());

it('downloads an unknown bundle and remembers nothing of it', async () => {
  await expect(updateBundleWithCrashLimit(updateTo('A'), clientWithCrashes())).resolves.toBe(true);
  expect(readRecords()).toBeNull();
});

it('gives up a bundle after its third crash', async () => {
  const download = () =>
    updateBundleWithCrashLimit(updateTo('A'), clientWithCrashes('A', 'A', 'B'));
  await download();
  expect(readRecords()).toEqual({
    A: { failures: 1, retryPending: true },
    B: { failures: 1, retryPending: false },
  });
  await download();
  const refused = download();
  await expect(refused).rejects.toThrow(HotUpdateRetryLimitError);
  await expect(refused).rejects.toThrow("Bundle 'A' failed 3 launches; retries stopped");
  expect(readRecords()).toMatchObject({ A: { failures: 3 } });
});

it.each<[string, () => Promise<boolean>]>([
  ['answers false', async () => false],
  ['fails', async () => Promise.reject(new Error('offline'))],
])('does not count the next crash when the download %s', async (_, download) => {
  const records: HotUpdateCrashRecords = { A: { failures: 2, retryPending: false } };
  localStorage.setItem(KEY, JSON.stringify(records));
  await updateBundleWithCrashLimit(updateTo('A', download), clientWithCrashes()).catch(() => false);
  expect(readRecords()).toEqual(records);
});

it.each(['[]', '{', 'null', '{"A":{"failures":4,"retryPending":false}}', '{"A":{"failures":1}}'])(
  'refuses every download while the records hold %s',
  async (stored) => {
    localStorage.setItem(KEY, stored);
    const update = updateTo('A');
    await expect(updateBundleWithCrashLimit(update, clientWithCrashes())).rejects.toThrow(
      'Invalid hot update crash records',
    );
    expect(update.download).not.toHaveBeenCalled();
  },
);

it('runs one download at a time, also after a failed one', async () => {
  const steps: string[] = [];
  const slow = (id: string, ends: boolean) =>
    updateTo(id, async () => {
      steps.push(`${id} begins`);
      await new Promise((resolve) => setTimeout(resolve, 5));
      steps.push(`${id} ends`);
      if (!ends) throw new Error('offline');
      return true;
    });
  const first = updateBundleWithCrashLimit(slow('A', false), clientWithCrashes());
  const second = updateBundleWithCrashLimit(slow('B', true), clientWithCrashes());
  await expect(first).rejects.toThrow('offline');
  await expect(second).resolves.toBe(true);
  expect(steps).toEqual(['A begins', 'A ends', 'B begins', 'B ends']);
});
