import { QueryClientProvider } from '@tanstack/react-query';
import { act, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { Text } from 'react-native';
import { queryClient } from '@/core/query';
import { atomStore, groupsAtom } from '@/core/state';
import { mockApi } from '@/session/testing';
import { testGroup } from '../records/testing';
import { GroupScreen } from './GroupScreen';

jest.mock('expo-router', () => ({
  useFocusEffect: jest.requireActual('react').useEffect,
  useNavigation: () => ({ isFocused: () => true }),
  router: { dismissTo: jest.fn() },
}));

const LIST = 'GET /v1/chat/conversations/query/list';
const made = { cid: 'made', type: 'GROUP', name: 'Made elsewhere' };
queryClient.setDefaultOptions({ queries: { retry: false } });

beforeEach(() => queryClient.clear());

const openGroup = (id: string) =>
  render(
    <QueryClientProvider client={queryClient}>
      <GroupScreen id={id}>{({ name }) => <Text>{name}</Text>}</GroupScreen>
    </QueryClientProvider>,
  );

test.each([
  ['was created on another device', 'made', { body: { conversations: [made] } }, 'Made elsewhere'],
  [
    'does not exist',
    'lost',
    { body: { conversations: [made] } },
    'This group chat no longer exists',
  ],
  [
    'was dismissed on this device',
    'local',
    { body: { conversations: [] } },
    'This group chat no longer exists',
  ],
  ['cannot be loaded', 'made', { status: 503 }, 'Try again'],
])('a screen of a group that %s', async (_, id, answer, words) => {
  atomStore.set(groupsAtom, [{ ...testGroup, deleted: true }]);
  mockApi({ [LIST]: answer });
  openGroup(id);
  expect(await screen.findByText(words, {}, { timeout: 10_000 })).toBeTruthy();
});

test('a group that was loaded late closes when another device dismisses it', async () => {
  atomStore.set(groupsAtom, []);
  mockApi({ [LIST]: { body: { conversations: [made] } } });
  openGroup('made');
  await screen.findByText('Made elsewhere');
  act(() => atomStore.set(groupsAtom, []));
  expect(router.dismissTo).toHaveBeenCalledWith('/(tabs)');
});
