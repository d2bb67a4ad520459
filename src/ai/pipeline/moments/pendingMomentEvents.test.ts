import type { MomentComment, MomentItem } from '@/model';
import { detectPendingEvents, getMomentEventKey, markEventsProcessed } from './pendingMomentEvents';

const HOUR = 60 * 60 * 1000;
const NOW = 1000 * HOUR;

beforeEach(() => {
  localStorage.clear();
  jest.useFakeTimers({ now: NOW });
});
afterEach(() => jest.useRealTimers());

const moment = (id: string, userId: string, changes: Partial<MomentItem> = {}): MomentItem => ({
  id,
  userId,
  content: id,
  createdAt: NOW - HOUR,
  likes: [],
  comments: [],
  visibility: 'public',
  ...changes,
});
const comment = (userId: string, minute: number): MomentComment => ({
  id: `${userId}${minute}`,
  userId,
  content: 'c',
  createdAt: NOW - HOUR + minute,
});
const detect = (...moments: MomentItem[]) =>
  detectPendingEvents(moments, 'user', 'role').map((event) => getMomentEventKey(event, 'user'));

it.each<[string, MomentItem, string[]]>([
  ['a moment of the user', moment('m', 'user'), ['moment_m']],
  ['no moment that the role has liked', moment('m', 'user', { likes: ['role'] }), []],
  [
    'no moment that the role has commented on',
    moment('m', 'user', { comments: [comment('role', 1)] }),
    [],
  ],
  ['no moment of another role', moment('m', 'other', { likes: ['user'] }), []],
  ["a like for the role's moment", moment('m', 'role', { likes: ['user'] }), ['like_m_user']],
  [
    "a comment that is newer than the role's",
    moment('m', 'role', { comments: [comment('role', 1), comment('user', 2)] }),
    ['comment_m_user2'],
  ],
  [
    'no comment that the role has replied to',
    moment('m', 'role', { comments: [comment('user', 1), comment('role', 2)] }),
    [],
  ],
  [
    'a moment that is three days old',
    moment('m', 'user', { createdAt: NOW - 72 * HOUR }),
    ['moment_m'],
  ],
  ['no older moment', moment('m', 'user', { createdAt: NOW - 72 * HOUR - 1 }), []],
])('the events for a role include %s', (_, item, keys) => {
  expect(detect(item)).toEqual(keys);
});

it('returns the five oldest unprocessed events, and stores up to a hundred processed ones', () => {
  const moments = Array.from({ length: 7 }, (_, i) =>
    moment(`${i}`, 'user', { createdAt: NOW - i }),
  );
  expect(detect(...moments)).toEqual(['6', '5', '4', '3', '2'].map((id) => `moment_${id}`));
  markEventsProcessed('role', ['moment_6', ...Array.from({ length: 98 }, (_, i) => `old${i}`)]);
  expect(detect(...moments)[0]).toBe('moment_5');
  markEventsProcessed('role', ['moment_5', 'moment_4']);
  expect(detect(...moments)).toEqual(['6', '3', '2', '1', '0'].map((id) => `moment_${id}`));
});
