import { AnalyticsClient } from './AnalyticsClient';

const COLLECTOR = 'https://collect.example/sa?project=tascal';

let client: AnalyticsClient;
const post = jest.fn<Promise<{ status: number }>, [string, RequestInit]>();

beforeEach(() => {
  jest.useFakeTimers();
  localStorage.clear();
  post.mockReset().mockResolvedValue({ status: 200 });
  global.fetch = post as unknown as typeof fetch;
  client = new AnalyticsClient();
});
afterEach(() => jest.useRealTimers());

interface Sent {
  event: string;
  distinct_id: string;
  original_id?: string;
  properties: { name?: string };
}

const delivered = (): Sent[] =>
  post.mock.calls.flatMap(([, { body }]) => {
    const base64 = new URLSearchParams(body as string).get('data_list')!;
    return JSON.parse(Buffer.from(base64, 'base64').toString('utf8')) as Sent[];
  });

it('sends what came before the start too, and ties later events to the user', async () => {
  client.track('early', { name: '星野 🌟' });
  client.start(COLLECTOR);
  client.login('u1');
  client.track('late', {});
  await jest.advanceTimersByTimeAsync(10_000);

  const [early, , signUp, late] = delivered();
  expect(post.mock.calls.map(([url]) => url)).toEqual([COLLECTOR]);
  expect(early).toMatchObject({ event: 'early', properties: { name: '星野 🌟' } });
  expect(signUp).toMatchObject({ distinct_id: 'u1', original_id: early!.distinct_id });
  expect(late).toMatchObject({ event: 'late', distinct_id: 'u1' });
});

it('goes on under one id when the device has no room for it', async () => {
  const write = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  client.start(COLLECTOR);
  client.track('step', {});
  write.mockRestore();
  await jest.advanceTimersByTimeAsync(10_000);
  const ids = delivered().map((event) => event.distinct_id);
  expect(ids).toEqual([expect.stringMatching(/./), ids[0]]);
});

it('keeps events that could not be delivered for the next one', async () => {
  post.mockRejectedValueOnce(new TypeError('offline'));
  client.start(COLLECTOR);
  client.track('first', {});
  await jest.advanceTimersByTimeAsync(60_000);
  expect(post).toHaveBeenCalledTimes(1);

  post.mockClear();
  client.track('second', {});
  await jest.advanceTimersByTimeAsync(10_000);
  expect(delivered().map(({ event }) => event)).toEqual(['$AppStart', 'first', 'second']);
});

it('is quiet without an address', async () => {
  client.start('');
  client.track('step', {});
  await jest.advanceTimersByTimeAsync(10_000);
  expect(post).not.toHaveBeenCalled();
});
