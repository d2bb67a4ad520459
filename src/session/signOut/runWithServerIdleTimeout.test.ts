import { http } from '@/core/api/http';
import { runWithServerIdleTimeout } from './runWithServerIdleTimeout';
import { mockApi } from '../testing';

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
