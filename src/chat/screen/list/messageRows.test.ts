import type { LocalMessage } from '@/model';
import { canFavoriteMessage, getVisibleMessages, shouldShowDate } from './messageRows';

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
  ['above the second message and the first of a later day', true, 22, [1, 3]],
  ['only above the first message of a later day, if the oldest message is hidden', false, 22, [3]],
  ['once above the second message if it begins a day', true, 24, [1]],
])('shows dates %s', (_, isStart, hour, marked) => {
  const start = new Date(2026, 2, 6, hour - 1).getTime();
  const messages = chat(4).map((message, i) => ({ ...message, createdAt: start + i * HOUR }));
  expect([0, 1, 2, 3].filter((index) => shouldShowDate(messages, index, isStart))).toEqual(marked);
});

test.each([
  ['is hidden while there are older ones to load', { hasMore: true }, 'm1'],
  ['is shown if it is the first of the chat', { hasMore: false }, 'm0'],
  ['is shown if older ones could not be loaded', { hasMore: true, loadMoreFailed: true }, 'm0'],
  ['is shown if few messages are loaded', { hasMore: true, messages: chat(3) }, 'm0'],
])('the oldest message %s', (_, state, firstId) => {
  const given = { messages: chat(20), loadMoreFailed: false, ...state };
  expect(getVisibleMessages(given)[0]?.id).toBe(firstId);
});

test.each([
  [{}, {}, true],
  [{ status: 'recognizing' }, {}, false],
  [{ qiniuUrl: undefined }, {}, false],
  [{ duration: undefined }, {}, false],
  [{}, { syncStatus: 'pending' }, false],
  [{ type: 'text' }, { syncStatus: 'failed' }, true],
] as const)(
  'a message with the content %j and the fields %j can become a favorite: %s',
  (fields, message, canFavorite) => {
    const voice = { type: 'user_voice', status: 'completed', qiniuUrl: 'a.m4a', duration: 3 };
    const content = JSON.stringify({ ...voice, ...fields });
    expect(canFavoriteMessage({ ...chat(1)[0]!, syncStatus: 'synced', ...message, content })).toBe(
      canFavorite,
    );
  },
);
