import type { AppUpdater } from '@/platform/updates';
import { STORAGE_KEYS } from '../state/storageKeys';
import {
  HotUpdateRetryLimitError,
  updateBundleWithCrashLimit,
  type HotUpdateCrashRecords,
} from './updateBundleWithCrashLimit';

const KEY = STORAGE_KEYS.HOT_UPDATE_CRASH_RECORDS;

const readRecords = () => JSON.parse(localStorage.getItem(KEY) ?? 'null') as unknown;

function clientWithCrashes(...ids: string[]): AppUpdater {
  let crashed = ids;
  return {
    getCrashHistory: () => crashed,
    clearCrashHistory() {
      crashed = [];
      return true;
    },
  } as unknown as AppUpdater;
}

const updateTo = (id: string, download: () => Promise<boolean> = async () => true) => ({
  id,
  shouldForceUpdate: false,
  download: jest.fn(download),
});

beforeEach(() => localStorage.clear());

it('downloads a bundle that never crashed without creating a record', async () => {
  await expect(updateBundleWithCrashLimit(updateTo('A'), clientWithCrashes())).resolves.toBe(true);
  expect(readRecords()).toBeNull();
});

it('refuses a bundle after its third crash', async () => {
  const download = () =>
    updateBundleWithCrashLimit(updateTo('A'), clientWithCrashes('A', 'A', 'B'));
  await download();
  expect(readRecords()).toEqual({
    A: { failures: 1, retryPending: true },
    B: { failures: 1, retryPending: false },
  });
  await download();
  const thirdDownload = download();
  await expect(thirdDownload).rejects.toThrow(HotUpdateRetryLimitError);
  await expect(thirdDownload).rejects.toThrow("Bundle 'A' failed 3 launches; retries stopped");
  expect(readRecords()).toMatchObject({ A: { failures: 3 } });
});

it.each<[string, () => Promise<boolean>]>([
  ['resolves to false', async () => false],
  ['rejects', async () => Promise.reject(new Error('offline'))],
])('does not count the next crash if the download %s', async (_, download) => {
  const records: HotUpdateCrashRecords = { A: { failures: 2, retryPending: false } };
  localStorage.setItem(KEY, JSON.stringify(records));
  await updateBundleWithCrashLimit(updateTo('A', download), clientWithCrashes()).catch(() => false);
  expect(readRecords()).toEqual(records);
});

it.each(['[]', '{', 'null', '{"A":{"failures":0,"retryPending":false}}', '{"A":{"failures":1}}'])(
  'refuses every download if the stored records are %s',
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
  const createSlowUpdate = (id: string, isSuccessful: boolean) =>
    updateTo(id, async () => {
      steps.push(`${id} begins`);
      await new Promise((resolve) => setTimeout(resolve, 5));
      steps.push(`${id} ends`);
      if (!isSuccessful) throw new Error('offline');
      return true;
    });
  const first = updateBundleWithCrashLimit(createSlowUpdate('A', false), clientWithCrashes());
  const second = updateBundleWithCrashLimit(createSlowUpdate('B', true), clientWithCrashes());
  await expect(first).rejects.toThrow('offline');
  await expect(second).resolves.toBe(true);
  expect(steps).toEqual(['A begins', 'A ends', 'B begins', 'B ends']);
});
