import {
  atomStore,
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsLastSeenAtom,
  momentsNotificationsAtom,
  SyncStorage,
} from '@/core/state';
import type { MomentItem, MomentsNotification } from '@/model';
import { markMomentsAsSeen } from '.';
import {
  newMomentsCountAtom,
  receivedLikesAndCommentsAtom,
  unreadLikeAndCommentCountAtom,
} from './unreadCounts';

const comment = (id: string, userId: string, replyTo?: string) => ({ id, userId, replyTo });
const moments = [
  {
    id: 'own',
    userId: 'anna',
    comments: [
      comment('plain', 'noa'),
      comment('to role', 'kit', 'plain'),
      comment('to nobody', 'kit', 'gone'),
    ],
  },
  {
    id: 'of noa',
    userId: 'noa',
    comments: [
      comment('by user', 'anna'),
      comment('to user', 'noa', 'by user'),
      comment('to self', 'noa'),
    ],
  },
] as MomentItem[];

const notify = (...notifications: Partial<MomentsNotification>[]) =>
  atomStore.set(
    momentsNotificationsAtom,
    notifications.map(
      (notification, place) =>
        ({
          id: String(place),
          userId: 'noa',
          createdAt: 10,
          ...notification,
        }) as MomentsNotification,
    ),
  );

beforeEach(() => {
  SyncStorage.setItem('user_id', 'anna');
  atomStore.set(momentsAtom, moments);
  atomStore.set(momentsLastSeenAtom, null);
  atomStore.set(momentsInteractionLastSeenAtom, null);
});

test.each<[string, Partial<MomentsNotification>, number]>([
  ["a like of the user's moment", { type: 'like', momentId: 'own' }, 1],
  ["a like of a role's moment", { type: 'like', momentId: 'of noa' }, 0],
  ['a like of a deleted moment', { type: 'like', momentId: 'gone' }, 0],
  ["the user's own like", { type: 'like', momentId: 'own', userId: 'anna' }, 0],
  ["a comment on the user's moment", { type: 'comment', momentId: 'own', commentId: 'plain' }, 1],
  ['a comment without an id, from an old version', { type: 'comment', momentId: 'own' }, 1],
  ['a deleted comment', { type: 'comment', momentId: 'own', commentId: 'gone' }, 0],
  [
    'a reply of a role to another role',
    { type: 'comment', momentId: 'own', commentId: 'to role' },
    0,
  ],
  ['a reply to a deleted comment', { type: 'comment', momentId: 'own', commentId: 'to nobody' }, 0],
  ['a reply to the user', { type: 'comment', momentId: 'of noa', commentId: 'to user' }, 1],
  [
    "a role's comment on its own moment",
    { type: 'comment', momentId: 'of noa', commentId: 'to self' },
    0,
  ],
  ['a new moment', { type: 'new_moment', momentId: 'of noa' }, 0],
])('%s leads to the expected number of notifications', (_, notification, count) => {
  notify(notification);
  expect(atomStore.get(receivedLikesAndCommentsAtom)).toHaveLength(count);
  expect(atomStore.get(unreadLikeAndCommentCountAtom)).toBe(count);
});

test('counts everything since the last visit, including moments that were deleted', () => {
  notify(
    { type: 'like', momentId: 'own', createdAt: 20 },
    { type: 'new_moment', momentId: 'gone', createdAt: 21 },
    { type: 'comment', momentId: 'own', createdAt: 30 },
  );
  const getCounts = () => [
    atomStore.get(unreadLikeAndCommentCountAtom),
    atomStore.get(newMomentsCountAtom),
  ];
  expect(getCounts()).toEqual([2, 1]);
  expect(atomStore.get(receivedLikesAndCommentsAtom).map(({ createdAt }) => createdAt)).toEqual([
    30, 20,
  ]);
  atomStore.set(momentsInteractionLastSeenAtom, 20);
  atomStore.set(momentsLastSeenAtom, 21);
  expect(getCounts()).toEqual([1, 0]);
});

test('opening the feed deletes notifications that are not shown any more', () => {
  notify(
    { type: 'like', momentId: 'own' },
    { type: 'like', momentId: 'of noa' },
    { type: 'comment', momentId: 'gone' },
    { type: 'new_moment', momentId: 'of noa' },
  );
  markMomentsAsSeen();
  expect(atomStore.get(momentsNotificationsAtom)).toMatchObject([
    { type: 'like', momentId: 'own' },
  ]);
});
