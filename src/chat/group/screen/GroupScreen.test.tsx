import { QueryClientProvider } from '@tanstack/react-query';
import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { queryClient } from '@/core/query';
import { groupsAtom, store } from '@/core/state';
import { serveApi } from '@/session/testing';
import { picnic } from '../records/testing';
import { GroupScreen } from './GroupScreen';

jest.mock('expo-router', () => ({
  useFocusEffect: jest.requireActual('react').useEffect,
  useNavigation: () => ({ isFocused: () => true }),
}));

const LIST = 'GET /v1/chat/conversations/query/list';
const made = { cid: 'made', type: 'GROUP', name: 'Made elsewhere' };
queryClient.setDefaultOptions({ queries: { retry: false } });

beforeEach(() => queryClient.clear());

test.each([
  ['made on another device', 'made', { body: { conversations: [made] } }, 'Made elsewhere'],
  ['gone', 'lost', { body: { conversations: [made] } }, 'This group chat no longer exists'],
  ['dismissed here', 'local', { body: { conversations: [] } }, 'This group chat no longer exists'],
  ['not to be asked for', 'made', { status: 503 }, 'Try again'],
])('the address of a group that is %s', async (_, id, answer, words) => {
  store.set(groupsAtom, [{ ...picnic, deleted: true }]);
  serveApi({ [LIST]: answer });
  render(
    <QueryClientProvider client={queryClient}>
      <GroupScreen id={id}>{({ name }) => <Text>{name}</Text>}</GroupScreen>
    </QueryClientProvider>,
  );
  expect(await screen.findByText(words, {}, { timeout: 10_000 })).toBeTruthy();
});
