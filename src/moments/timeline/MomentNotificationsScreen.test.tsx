import { act, fireEvent, render, screen } from '@testing-library/react-native';
import {
  atomStore,
  contactsAtom,
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsNotificationsAtom,
} from '@/core/state';
import type { MomentItem, MomentsNotification } from '@/model';
import { storeSession } from '@/session/testing';
import { MomentNotificationsScreen } from './MomentNotificationsScreen';

const mockPush = jest.fn();
jest.mock('expo-router', () => ({
  router: { push: (page: unknown) => mockPush(page) },
  useNavigation: () => ({}),
}));

const like = (id: string, createdAt: number): MomentsNotification => ({
  id,
  type: 'like',
  momentId: 'snow',
  userId: 'gone',
  createdAt,
});

const moment: MomentItem = {
  id: 'snow',
  userId: 'anna',
  content: 'First snow',
  createdAt: 1,
  likes: [],
  comments: [],
  visibility: 'public',
};

beforeEach(() => {
  storeSession('anna');
  atomStore.set(contactsAtom, []);
});

test('shows notifications that arrive while the list is open, but keeps them unread', () => {
  atomStore.set(momentsAtom, [moment]);
  atomStore.set(momentsNotificationsAtom, []);
  render(<MomentNotificationsScreen />);
  expect(screen.getByText('No new notifications')).toBeTruthy();
  const seen = atomStore.get(momentsInteractionLastSeenAtom);
  expect(seen).toBeGreaterThan(0);

  act(() => atomStore.set(momentsNotificationsAtom, [like('first', Date.now() + 1)]));
  expect(atomStore.get(momentsInteractionLastSeenAtom)).toBe(seen);
  fireEvent.press(screen.getByLabelText('Unknown user liked your moment'));
  expect(mockPush).toHaveBeenCalledWith({
    pathname: '/moments/moment-detail',
    params: { momentId: 'snow' },
  });
});

test("announces replies to the user's comments like comments on the user's moments", () => {
  const comment = { id: 'plain', userId: 'noa', content: 'Lovely', createdAt: 2 };
  const ownComment = { id: 'own', userId: 'anna', content: 'Cold?', createdAt: 2 };
  const reply = { id: 'reply', userId: 'noa', content: 'Very', createdAt: 3, replyTo: 'own' };
  atomStore.set(momentsAtom, [
    { ...moment, comments: [comment] },
    { ...moment, id: 'lake', userId: 'noa', comments: [ownComment, reply] },
  ]);
  atomStore.set(momentsNotificationsAtom, [
    { ...like('1', 2), type: 'comment', commentId: 'plain' },
    { ...like('2', 3), type: 'comment', commentId: 'reply', momentId: 'lake' },
  ]);
  render(<MomentNotificationsScreen />);
  expect(screen.getAllByLabelText('Unknown user commented on your moment')).toHaveLength(2);
});
