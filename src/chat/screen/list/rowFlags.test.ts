import type { LocalMessage } from '@/model';
import { canFavoriteMessage, getRows, showsDay } from './rowFlags';

const HOUR = 3_600_000;
const midnight = new Date(2026, 2, 7).getTime();

const chat = (count: number): LocalMessage[] =>
  Array.from({ length: count }, (_, i) => ({
    id: `m${i}`,
    role: 'user',
    content: 'hi',
    createdAt: midnight + (i - 1) * HOUR,
  }));

test.each([
  ['the second message and the first of a later day', true, 22, [1, 3]],
  ['only the first of a later day while older ones may come', false, 22, [3]],
  ['the second message once when it begins a day', true, 24, [1]],
])('%s', (_, isStart, hour, marked) => {
  const start = new Date(2026, 2, 6, hour - 1).getTime();
  const messages = chat(4).map((one, i) => ({ ...one, createdAt: start + i * HOUR }));
  expect([0, 1, 2, 3].filter((index) => showsDay(messages, index, isStart))).toEqual(marked);
});

test.each([
  ['while the one before it may come', { hasMore: true }, 'm1'],
  ['unless it is the first of all', { hasMore: false }, 'm0'],
  ['unless the one before it cannot be had', { hasMore: true, loadMoreFailed: true }, 'm0'],
  ['unless the chat has little else', { hasMore: true, messages: chat(3) }, 'm0'],
])('the oldest message stays back %s', (_, state, firstId) => {
  const given = { messages: chat(20), loadMoreFailed: false, ...state };
  expect(getRows(given)[0]?.id).toBe(firstId);
});

test.each([
  [{}, {}, true],
  [{ status: 'recognizing' }, {}, false],
  [{ qiniuUrl: undefined }, {}, false],
  [{ duration: undefined }, {}, false],
  [{}, { syncStatus: 'pending' }, false],
  [{ type: 'text' }, { syncStatus: 'failed' }, true],
] as const)('a recording with %j, %j can be kept: %s', (fields, message, canBeKept) => {
  const voice = { type: 'user_voice', status: 'completed', qiniuUrl: 'a.m4a', duration: 3 };
  const content = JSON.stringify({ ...voice, ...fields });
  expect(canFavoriteMessage({ ...chat(1)[0]!, syncStatus: 'synced', ...message, content })).toBe(
    canBeKept,
  );
});
