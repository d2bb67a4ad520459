import { act, fireEvent, render, screen } from '@testing-library/react-native';
import {
  atomStore,
  contactsAtom,
  momentsAtom,
  momentsInteractionLastSeenAtom,
  momentsNotificationsAtom,
} from '@/core/state';
import type { MomentsNotification } from '@/model';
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

test('shows notifications that arrive while the list is open, but keeps them unread', () => {
  storeSession('anna');
  atomStore.set(contactsAtom, []);
  atomStore.set(momentsAtom, [
    {
      id: 'snow',
      userId: 'anna',
      content: 'First snow',
      createdAt: 1,
      likes: [],
      comments: [],
      visibility: 'public',
    },
  ]);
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
