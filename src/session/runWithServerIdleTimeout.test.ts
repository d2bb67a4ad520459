import { http } from '@/core/api/http';
import { files } from '@/platform/files';
import { downloadBackup } from './backup/cloudFiles';
import { mockApi } from './testing';
import { runWithServerIdleTimeout } from './runWithServerIdleTimeout';

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const neverRespond = () => new Promise<never>(() => undefined);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('requests can still be cancelled by their callers', async () => {
  mockApi({ 'GET /slow': neverRespond });
  const caller = new AbortController();
  const work = runWithServerIdleTimeout(() => http.get('/slow', { signal: caller.signal }));
  const rejection = expect(work).rejects.toMatchObject({ code: 'ERR_CANCELED' });
  await jest.advanceTimersByTimeAsync(1000);
  caller.abort();
  await rejection;
});

test('requests of other code are not cancelled after the work has ended', async () => {
  const respondAfter = (ms: number) => async () => {
    await pause(ms);
    return {};
  };
  mockApi({ 'GET /fast': respondAfter(2000), 'GET /slow': respondAfter(30_000) });
  const others: Promise<unknown>[] = [];
  await runWithServerIdleTimeout(async () => {
    others.push(http.get('/fast'), http.get('/slow'));
    await Promise.resolve();
  });
  const responses = Promise.all(others);
  await jest.advanceTimersByTimeAsync(31_000);
  await expect(responses).resolves.toHaveLength(2);
});

test('a slow download is not cancelled as long as data arrives', async () => {
  jest.spyOn(files, 'download').mockImplementation(async (_url, to, onProgress) => {
    for (let part = 0; part < 5; part += 1) {
      await pause(8000);
      onProgress?.();
    }
    await files.writeText(to, 'backup');
    return { status: 200 };
  });
  const work = runWithServerIdleTimeout(() => downloadBackup('https://x.test/backup.json'));
  const result = expect(work).resolves.toBe('backup');
  await jest.advanceTimersByTimeAsync(41_000);
  await result;
});
