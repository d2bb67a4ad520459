import { AppState } from 'react-native';
import { AnalyticsClient } from './AnalyticsClient';

const SERVICE_URL = 'https://collect.example/sa?project=tascal';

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

interface SentEvent {
  event: string;
  distinct_id: string;
  original_id?: string;
  properties: { name?: string };
}

const getSentEvents = (): SentEvent[] =>
  post.mock.calls.flatMap(([, { body }]) => {
    const base64 = new URLSearchParams(body as string).get('data_list')!;
    return JSON.parse(Buffer.from(base64, 'base64').toString('utf8')) as SentEvent[];
  });

it('sends events from before the start, and links later events to the user', async () => {
  client.track('early', { name: '星野 🌟' });
  client.start(SERVICE_URL);
  client.login('u1');
  client.track('late', {});
  await jest.advanceTimersByTimeAsync(10_000);

  const [early, , signUp, late] = getSentEvents();
  expect(post.mock.calls.map(([url]) => url)).toEqual([SERVICE_URL]);
  expect(early).toMatchObject({ event: 'early', properties: { name: '星野 🌟' } });
  expect(signUp).toMatchObject({ distinct_id: 'u1', original_id: early!.distinct_id });
  expect(late).toMatchObject({ event: 'late', distinct_id: 'u1' });
});

it('keeps its anonymous id when the storage is full', async () => {
  const write = jest.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError');
  });
  client.start(SERVICE_URL);
  client.track('step', {});
  write.mockRestore();
  await jest.advanceTimersByTimeAsync(10_000);
  const ids = getSentEvents().map((event) => event.distinct_id);
  expect(ids).toEqual([expect.stringMatching(/./), ids[0]]);
});

it.each([
  ['a failed request', () => post.mockRejectedValueOnce(new TypeError('offline'))],
  ['too many requests', () => post.mockResolvedValueOnce({ status: 429 })],
])('sends events again with the next event after %s', async (_, failOnce) => {
  failOnce();
  client.start(SERVICE_URL);
  client.track('first', {});
  await jest.advanceTimersByTimeAsync(60_000);
  expect(post).toHaveBeenCalledTimes(1);

  post.mockClear();
  client.track('second', {});
  await jest.advanceTimersByTimeAsync(10_000);
  expect(getSentEvents().map(({ event }) => event)).toEqual(['$AppStart', 'first', 'second']);
});

it('continues after a request that gets no response', async () => {
  post.mockImplementationOnce(
    (_, { signal }) =>
      new Promise((_resolve, reject) => {
        signal?.addEventListener('abort', () => reject(new Error('Aborted')));
      }),
  );
  client.start(SERVICE_URL);
  await jest.advanceTimersByTimeAsync(70_000);
  post.mockClear();
  client.track('later', {});
  await jest.advanceTimersByTimeAsync(10_000);
  expect(getSentEvents().map(({ event }) => event)).toEqual(['$AppStart', 'later']);
});

it('reports the end of the app even while other events are being sent', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  client.start(SERVICE_URL);
  post.mockReturnValueOnce(new Promise(() => undefined));
  await jest.advanceTimersByTimeAsync(5_000);
  client.track('last', {});
  listen.mock.lastCall![1]('background');
  expect(getSentEvents().map(({ event }) => event)).toEqual(['$AppStart', 'last', '$AppEnd']);
});

it('keeps the order of the events if the end of the app cannot be reported', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  client.start(SERVICE_URL);
  for (let step = 1; step <= 30; step += 1) client.track(`step ${step}`, {});
  post.mockRejectedValueOnce(new TypeError('offline'));
  listen.mock.lastCall![1]('background');
  await jest.advanceTimersByTimeAsync(5_000);
  post.mockClear();
  listen.mock.lastCall![1]('active');
  await jest.advanceTimersByTimeAsync(20_000);
  const events = getSentEvents().map(({ event }) => event);
  expect(events.slice(0, 3)).toEqual(['$AppStart', 'step 1', 'step 2']);
  expect(events.slice(-3)).toEqual(['step 30', '$AppEnd', '$AppStart']);
});

it('sends an event that was added during a failing request', async () => {
  post.mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 2_000));
    throw new TypeError('offline');
  });
  client.start(SERVICE_URL);
  await jest.advanceTimersByTimeAsync(6_000);
  client.track('meanwhile', {});
  await jest.advanceTimersByTimeAsync(10_000);
  expect(getSentEvents().at(-1)!.event).toBe('meanwhile');
});

it('sends nothing without an address', async () => {
  client.start('');
  client.track('step', {});
  await jest.advanceTimersByTimeAsync(10_000);
  expect(post).not.toHaveBeenCalled();
});
