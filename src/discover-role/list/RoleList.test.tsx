import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { FlatList } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { setContacts } from '@/core/state';
import { mockApi } from '@/session/testing';
import { DiscoverRolesTab } from './DiscoverRolesTab';
import { normalizeRoleTags } from './normalizeRoleTags';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));
const click = jest.spyOn(sensorTrack, 'click').mockImplementation();

beforeEach(() => queryClient.setDefaultOptions({ queries: { retry: false } }));
afterEach(() => queryClient.clear());

interface ListRequest {
  languageCode: string;
  loadMoreKey: string;
  categoryCodes?: string[];
}

test.each([
  ['Moon, Sea，Rain/／Wind', ['Moon', 'Sea', 'Rain', 'Wind']],
  [
    [' Moon ', '', 3],
    ['Moon', '3'],
  ],
  [null, []],
])('reads the tags of %j as %j', (given, tags) => expect(normalizeRoleTags(given)).toEqual(tags));

test('the second tab opens without a delay, and another language starts with the first tab', async () => {
  mockApi({
    'POST /v1/bot/creator/paginate': (body) => {
      const { languageCode, categoryCodes } = JSON.parse(String(body)) as ListRequest;
      const nickname = `${categoryCodes?.join() ?? 'ALL'} ${languageCode}`;
      return { body: { bots: [{ id: nickname, nickname, description: '', intro: 'Unseen' }] } };
    },
  });
  render(
    <QueryClientProvider client={queryClient}>
      <DiscoverRolesTab />
    </QueryClientProvider>,
  );
  await screen.findByText('POPULAR en');
  expect(screen.queryByText('Unseen')).toBeNull();
  await act(async () => {});
  fireEvent.press(screen.getByRole('tab', { name: 'By creators' }));
  expect(screen.getByText('ALL en')).toBeTruthy();

  await act(async () => void (await i18n.changeLanguage('ja')));
  await screen.findByText('POPULAR ja');
  await act(async () => void (await i18n.changeLanguage('en')));
  expect(screen.getByText('POPULAR en')).toBeTruthy();
});

test('a card opens the page of its role, with the data from the list', async () => {
  const bot = { id: 'b', nickname: 'Ada', templateId: 't' };
  setContacts(() => [{ id: 'mine', name: 'Ada', templateId: 'b' }]);
  mockApi({ 'POST /v1/bot/creator/paginate': { body: { bots: [bot] } } });
  render(
    <QueryClientProvider client={queryClient}>
      <DiscoverRolesTab />
    </QueryClientProvider>,
  );
  fireEvent.press(await screen.findByRole('button', { name: 'Ada' }));
  expect(queryClient.getQueryData([queryKeys.creatorRoleDetail, 'b'])).toEqual(bot);
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/discover-role/creator-detail',
    params: { botId: 'b', templateId: 't', from: 'discover-role' },
  });
  expect(click).toHaveBeenCalledWith('content_click', {
    content_info: { id: 't', type: 'TEMPLATE' },
    content_add_info: { id: 'mine', type: 'ROLE' },
  });
});

test('scrolling to the end during a refresh loads the next page after the refresh', async () => {
  let refreshCount = 0;
  let respond = () => {};
  mockApi({
    'POST /v1/bot/creator/paginate': async (body) => {
      const { loadMoreKey, categoryCodes } = JSON.parse(String(body)) as ListRequest;
      if (!categoryCodes) return {};
      if (loadMoreKey) return { body: { bots: [{ id: 'e', nickname: 'Eve' }] } };
      refreshCount += 1;
      if (refreshCount > 1) await new Promise<void>((resolve) => (respond = resolve));
      const nickname = refreshCount > 1 ? 'New Ada' : 'Ada';
      return { body: { bots: [{ id: 'a', nickname }], hasMore: true, loadMoreKey: 'k' } };
    },
  });
  render(
    <QueryClientProvider client={queryClient}>
      <DiscoverRolesTab />
    </QueryClientProvider>,
  );
  await screen.findByText('Ada');
  const list = screen.UNSAFE_getByType(FlatList);
  await act(async () => list.props.onRefresh());
  await act(async () => list.props.onEndReached());
  await act(async () => respond());
  await screen.findByText('Eve');
  screen.getByText('New Ada');
});

test('if the next page fails to load, keeps the roles and waits until the user tries again', async () => {
  let isServerDown = true;
  const calls = mockApi({
    'POST /v1/bot/creator/paginate': (body) => {
      const { loadMoreKey, categoryCodes } = JSON.parse(String(body)) as ListRequest;
      if (!categoryCodes) return {};
      if (!loadMoreKey)
        return { body: { bots: [{ id: 'a', nickname: 'Ada' }], hasMore: true, loadMoreKey: 'k' } };
      return isServerDown ? { status: 500 } : { body: { bots: [{ id: 'e', nickname: 'Eve' }] } };
    },
  });
  render(
    <QueryClientProvider client={queryClient}>
      <DiscoverRolesTab />
    </QueryClientProvider>,
  );
  await screen.findByText('Ada');
  const reachEnd = () => act(() => screen.UNSAFE_getByType(FlatList).props.onEndReached());
  reachEnd();
  const retry = await screen.findByRole('button', { name: 'Loading failed. Tap to try again.' });
  const before = calls.length;
  reachEnd();
  expect(calls).toHaveLength(before);
  screen.getByText('Ada');

  isServerDown = false;
  fireEvent.press(retry);
  await screen.findByText('Eve');
});
