import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { queryClient } from '@/core/query';
import { atomStore, contactsAtom, momentsAtom, momentsNotificationsAtom } from '@/core/state';
import type { Contact, MomentItem } from '@/model';
import { mockApi, storeSession } from '@/session/testing';
import { MomentDetail } from './MomentDetail';

const mockBack = jest.fn();
jest.mock('expo-router', () => ({
  router: { canGoBack: () => true, back: () => mockBack() },
  useIsFocused: () => true,
  useLocalSearchParams: () => ({ momentId: 'snow' }),
  useNavigation: () => ({}),
  usePathname: () => '/moments/moment-detail',
}));

const comment = (id: string, userId: string, createdAt: number) => ({
  id,
  userId,
  createdAt,
  content: `words ${id}`,
});

beforeEach(() => {
  jest.clearAllMocks();
  mockApi();
  storeSession('anna');
  atomStore.set(contactsAtom, [{ id: 'noa', name: 'Noa' } as Contact]);
  atomStore.set(momentsNotificationsAtom, []);
  const moment: MomentItem = {
    id: 'snow',
    userId: 'anna',
    content: 'First snow',
    createdAt: 1,
    likes: ['noa', 'gone'],
    comments: [comment('late', 'noa', 3), comment('early', 'anna', 2)],
    visibility: 'public',
  };
  atomStore.set(momentsAtom, [moment]);
  render(
    <QueryClientProvider client={queryClient}>
      <MomentDetail />
    </QueryClientProvider>,
  );
});
afterAll(() => queryClient.clear());

test("sorts comments by time; pressing a comment replies to it, or deletes it if it is one's own", () => {
  const texts = screen.getAllByText(/^words/).map(({ props }) => props.children as string);
  expect(texts).toEqual(['words early', 'words late']);
  expect(screen.getByText(/^Noa, /)).toBeTruthy();

  fireEvent.press(screen.getByText('words late'));
  expect(screen.getByPlaceholderText('Reply to Noa...')).toBeTruthy();
  fireEvent.press(screen.getByLabelText('Close'));
  fireEvent.press(screen.getByText('words early'));
  fireEvent.press(screen.getByText('Delete comment'));
  expect(atomStore.get(momentsAtom)[0]?.comments.map(({ id }) => id)).toEqual(['late']);
});

test('still shows a moment that was deleted here until the screen has closed', () => {
  fireEvent.press(screen.getByLabelText('More'));
  fireEvent.press(screen.getByText('Delete moment'));
  expect(atomStore.get(momentsAtom)).toEqual([]);
  expect(mockBack).toHaveBeenCalledTimes(1);
  expect(screen.getByText('First snow')).toBeTruthy();
});

test('shows that a moment was deleted elsewhere', () => {
  act(() => atomStore.set(momentsAtom, []));
  expect(screen.getByText(/doesn't exist/)).toBeTruthy();
});
