import { onlineManager, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { queryClient, queryKeys } from '@/core/query';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import type { RoleProfilePreviewProps } from '@/role-editor/profile/RoleProfilePreview';
import type { BotRecord } from '@/roles';
import { mockApi, storeSession } from '@/session/testing';
import { createTestDatabase } from '@/store/db/testing';
import { Button } from '@/ui/kit';
import { CreatorRoleDetail } from './CreatorRoleDetail';
import { TemplateRoleDetail } from './TemplateRoleDetail';

// The router's testing library mocks `react-native-reanimated` without `useReducedMotion`, so add
// this hook.
Object.assign(jest.requireMock('react-native-reanimated'), { useReducedMotion: () => true });

// Mock the provider, because the real one also sets the theme of the navigators, which are missing
// in this test.
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));

// Mock the profile of the role. In tests, the real profile has no layout, so its buttons cannot be
// pressed.
const mockPreview = ({ profile, headerRight, footer, onCreatorPress }: RoleProfilePreviewProps) => (
  <>
    {headerRight}
    <Button text={`by ${profile.creatorName}`} onPress={onCreatorPress} />
    {footer}
  </>
);
jest.mock('@/role-editor', () => ({
  ...jest.requireActual('@/role-editor'),
  RoleProfilePreview: (props: RoleProfilePreviewProps) => mockPreview(props),
}));

const view = jest.spyOn(sensorTrack, 'view').mockImplementation();
const bot: BotRecord = {
  id: 'b0',
  clientBotId: 'written-here',
  nickname: 'Ada',
  description: 'A captain',
  greeting: 'You are late.',
  creatorUid: 'u',
  creatorName: 'Robin',
  creationMode: 'PROFESSIONAL',
  settingVersion: '2',
};
const template = { templateId: 'c0', name: 'Noa', intro: 'Draws plants' };
const TEMPLATE = 'GET /v2/data-proxy/datasets/role_templates/items/c0';

const inApp = (Page: () => React.ReactNode) => () => (
  <QueryClientProvider client={queryClient}>
    <Page />
  </QueryClientProvider>
);

async function open(address: string, responses: Parameters<typeof mockApi>[0] = {}) {
  const calls = mockApi({
    'GET /v1/user/profile': { body: { uid: 'u', nickname: 'Robin' } },
    'GET /v1/bot/b0': { body: bot },
    [TEMPLATE]: { body: { data: template } },
    ...responses,
  });
  const rendered = renderRouter({
    '(tabs)/index': () => <Text>tabs</Text>,
    'discover-role/creator-detail': inApp(CreatorRoleDetail),
    'discover-role/detail': inApp(TemplateRoleDetail),
    'more/creator-home': () => <Text>home</Text>,
    'chat/index': () => <Text>chat</Text>,
    'chat/roleEditor': () => <Text>editor</Text>,
  });
  act(() => router.push(address as '/'));
  return { ...rendered, calls };
}

const press = async (name: string) => {
  const [button] = await screen.findAllByRole('button', { name });
  await act(async () => {
    fireEvent.press(button!);
    // Wait, because buttons ignore a second press within half a second.
    jest.advanceTimersByTime(700);
  });
};
const getReportedVisits = () => view.mock.calls.filter(([event]) => event === 'open_from_web');

beforeEach(async () => {
  jest.clearAllMocks();
  queryClient.clear();
  await createTestDatabase();
  storeSession('u');
  setContacts(() => []);
});

const PAGE = '/discover-role/creator-detail?botId=b0';
const copy: Contact = { id: 'copy', name: 'My Ada', templateId: 'b0', serverId: 's', cid: 'c' };

test('a failed attempt to add a role changes nothing, and the next one reuses its id', async () => {
  const ids: unknown[] = [];
  const create = jest.fn((body: unknown) => {
    ids.push((JSON.parse(String(body)) as BotRecord).clientBotId);
    return ids.length === 1 ? { status: 500 } : { body: { id: 'new', nickname: 'Ada' } };
  });
  const { getPathnameWithParams } = await open(`${PAGE}&from=discover-role`, {
    'POST /v1/bot/': create,
  });
  await press('Chat');
  await waitFor(() =>
    expect(toast.error).toHaveBeenCalledWith(expect.any(String), { id: 'api-err-toast' }),
  );
  expect(getContacts()).toEqual([]);
  await press('Chat');
  await waitFor(() => expect(getPathnameWithParams()).toMatch(/^\/chat\?id=/));
  expect(ids[1]).toBe(ids[0]);
  expect(getContacts()).toHaveLength(1);
  expect(router.canGoBack()).toBe(true);
  act(() => router.back());
  expect(screen.getByText('tabs')).toBeTruthy();
});

test("updates a creator's own role with the server's version, but not with a cached one", async () => {
  queryClient.setQueryData([queryKeys.creatorRoleDetail, 'b0'], { ...bot, persona: 'Old' });
  setContacts(() => [
    { id: 'written-here', name: 'Ada', serverId: 'b0', settingVersion: '3', aiPersona: 'Mine' },
  ]);
  let respond = () => {};
  const responseSent = new Promise<void>((resolve) => (respond = resolve));
  await open(`${PAGE}&from=discover-role`, {
    'GET /v1/bot/b0': async () => {
      await responseSent;
      return { body: { ...bot, persona: 'Newest', settingVersion: '4' } };
    },
  });
  expect(getContacts()[0]).toMatchObject({ aiPersona: 'Mine', settingVersion: '3' });
  await act(async () => respond());
  await waitFor(() =>
    expect(getContacts()[0]).toMatchObject({ aiPersona: 'Newest', creationMode: 'professional' }),
  );
});

test('editing opens the published role, and does not change the copy of its creator', async () => {
  setContacts(() => [copy]);
  const { getPathnameWithParams } = await open(`${PAGE}&from=creator-home`);
  await press('Edit');
  expect(getPathnameWithParams()).toMatch(/roleEditor\?id=written-here&creationMode=professional/);
  expect(getContacts()).toMatchObject([{ id: 'written-here', serverId: 'b0' }, copy]);
  act(() => router.back());
  await press('Edit');
  expect(getContacts()).toHaveLength(2);
});

test.each([
  ['creator-home&creatorId=u', '/'],
  ['creator-home&creatorId=somebody', '/more/creator-home'],
  ['discover-role', '/more/creator-home'],
])('from "%s", the creator button opens %s', async (from, expected) => {
  const { getPathname } = await open(`${PAGE}&from=${from}`);
  await press('by Robin');
  expect(getPathname()).toBe(expected);
});

test.each([
  ['a copy of the role', PAGE, [copy], '/chat', ['CHAT_DETAIL']],
  [
    'a new role',
    `${PAGE}&from=web&from=x`,
    [],
    '/discover-role/creator-detail',
    ['DEFAULT_CHARACTER_DETAIL'],
  ],
  ['a deleted role', '/discover-role/creator-detail?botId=gone', [], '/', []],
  [
    'a copy of the template',
    '/discover-role/detail?templateId=c0',
    [{ ...copy, templateId: 'c0' }],
    '/chat',
    ['CHAT_DETAIL'],
  ],
  [
    'a template during the sign-up',
    '/discover-role/detail?templateId=c0&isRegister=true',
    [],
    '/discover-role/detail',
    [],
  ],
  ['no role at all', '/discover-role/detail', [], '/', []],
])(
  'a link from the web to %s opens the right screen',
  async (_, address, contacts, expected, surfaces) => {
    setContacts(() => contacts);
    const { getPathname } = await open(address, { 'GET /v1/bot/gone': { status: 404 } });
    await waitFor(() => expect(getPathname()).toBe(expected));
    await waitFor(() => expect(queryClient.isFetching()).toBe(0));
    await waitFor(() =>
      expect(getReportedVisits().map(([, properties]) => properties?.event_info)).toEqual(
        surfaces.map((current_page_name) => ({ current_page_name })),
      ),
    );
    expect(toast.error).toHaveBeenCalledTimes(expected === '/' ? 1 : 0);
  },
);

test('adding a role on a page from the web opens the chat once', async () => {
  const { getPathname, calls } = await open(PAGE, {
    'POST /v1/bot/': { body: { id: 'new', nickname: 'Ada' } },
  });
  const replace = jest.spyOn(router, 'replace');
  await press('Chat');
  await waitFor(() => expect(getPathname()).toBe('/chat'));
  expect(replace).toHaveBeenCalledTimes(1);
  expect(calls.filter((call) => call === 'POST /v1/bot/')).toHaveLength(1);
});

test('opens the chat if the user presses twice before the next render', async () => {
  const { getPathname } = await open(`${PAGE}&from=discover-role`, {
    'POST /v1/bot/': { body: { id: 'new', nickname: 'Ada' } },
  });
  const [button] = await screen.findAllByRole('button', { name: 'Chat' });
  act(() => {
    // The presses are 1000 ms apart, because buttons ignore double presses within 500 ms.
    fireEvent.press(button!, { nativeEvent: { timestamp: 1000 } });
    fireEvent.press(button!, { nativeEvent: { timestamp: 2000 } });
  });
  await waitFor(() => expect(getPathname()).toBe('/chat'));
});

test('adds a role and opens its chat once if the user leaves the page and returns', async () => {
  let respond = () => {};
  const responseSent = new Promise<void>((resolve) => (respond = resolve));
  const { calls, getPathname } = await open(`${PAGE}&from=discover-role`, {
    'POST /v1/bot/': async () => {
      await responseSent;
      return { body: { id: 'new', nickname: 'Ada' } };
    },
  });
  const showChat = [jest.spyOn(router, 'push'), jest.spyOn(router, 'replace')];
  await press('Chat');
  act(() => router.back());
  act(() => router.push(`${PAGE}&from=discover-role` as '/'));
  await press('Chat');
  showChat.forEach((show) => show.mockClear());
  await act(async () => respond());
  await waitFor(() => expect(getPathname()).toBe('/chat'));
  expect(showChat.flatMap(({ mock }) => mock.calls)).toHaveLength(1);
  expect(calls.filter((call) => call === 'POST /v1/bot/')).toHaveLength(1);
  expect(getContacts()).toHaveLength(1);
});

test('does not open the chat if the user has opened another one in the meantime', async () => {
  let respond = () => {};
  const responseSent = new Promise<void>((resolve) => (respond = resolve));
  const { getPathnameWithParams } = await open(`${PAGE}&from=discover-role`, {
    'POST /v1/bot/': async () => {
      await responseSent;
      return { body: { id: 'new', nickname: 'Ada' } };
    },
  });
  await press('Chat');
  act(() => router.push('/chat?id=noa'));
  await act(async () => respond());
  await waitFor(() => expect(getContacts()).toHaveLength(1));
  await act(() => jest.advanceTimersByTimeAsync(500));
  expect(getPathnameWithParams()).toBe('/chat?id=noa');
});

test('does not add a role that another device has already added', async () => {
  const added = { id: 'new', clientBotId: 'from-phone', templateId: 'b0', nickname: 'Ada' };
  const { calls, getPathnameWithParams } = await open(`${PAGE}&from=discover-role`, {
    'POST /v1/bot/paginate': { body: { bots: [{ id: 'x' }, added] } },
  });
  await press('Chat');
  await waitFor(() => expect(getPathnameWithParams()).toMatch(/^\/chat\?id=from-phone/));
  expect(calls).not.toContain('POST /v1/bot/');
  expect(getContacts()).toMatchObject([{ id: 'from-phone', serverId: 'new' }]);
});

test('keeps the edits to a copy that has arrived from another device in the meantime', async () => {
  const edited: Contact = { id: 'from-phone', name: 'My Ada', serverId: 'new' };
  const { getPathname } = await open(`${PAGE}&from=discover-role`, {
    'POST /v1/bot/paginate': () => {
      setContacts(() => [edited]);
      return {
        body: { bots: [{ ...bot, id: 'new', clientBotId: 'from-phone', templateId: 'b0' }] },
      };
    },
  });
  await press('Chat');
  await waitFor(() => expect(getPathname()).toBe('/chat'));
  expect(getContacts()).toEqual([edited]);
});

test('editing waits until the newest version of the role is loaded', async () => {
  queryClient.setQueryData([queryKeys.creatorRoleDetail, 'b0'], { ...bot, persona: 'Old' });
  let respond = () => {};
  const responseSent = new Promise<void>((resolve) => (respond = resolve));
  const { getPathname } = await open(`${PAGE}&from=discover-role`, {
    'GET /v1/bot/b0': async () => {
      await responseSent;
      return { body: { ...bot, persona: 'Newest' } };
    },
  });
  await press('Edit');
  expect(getContacts()).toEqual([]);
  await act(async () => respond());
  await waitFor(() => expect(getPathname()).toBe('/chat/roleEditor'));
  expect(getContacts()).toMatchObject([{ id: 'written-here', aiPersona: 'Newest' }]);
});

const cacheRole = () => queryClient.setQueryData([queryKeys.creatorRoleDetail, 'b0'], bot);
const cacheList = () =>
  queryClient.setQueryData([queryKeys.creatorRoles], {
    pages: [{ bots: [bot] }],
    pageParams: [''],
  });

test.each([
  ['an earlier visit', cacheRole],
  ['a list', cacheList],
])(
  'if a role cannot be loaded, its page shows the record from %s, and editing tries again',
  async (_, fillCache) => {
    fillCache();
    const newest = { body: { ...bot, persona: 'Newest' } };
    const read = jest.fn().mockReturnValueOnce({ status: 502 }).mockReturnValue(newest);
    const { getPathname } = await open(`${PAGE}&from=discover-role`, { 'GET /v1/bot/b0': read });
    await waitFor(() =>
      expect(queryClient.getQueryState([queryKeys.creatorRoleDetail, 'b0'])).toMatchObject({
        status: 'error',
        fetchStatus: 'idle',
      }),
    );
    await screen.findByText('by Robin');
    await press('Edit');
    await waitFor(() => expect(getPathname()).toBe('/chat/roleEditor'));
    expect(getContacts()).toMatchObject([{ id: 'written-here', aiPersona: 'Newest' }]);
  },
);

test('a deleted role is not shown, even if it is cached', async () => {
  cacheRole();
  cacheList();
  await open(`${PAGE}&from=discover-role`, {
    'GET /v1/bot/b0': { status: 404, body: { code: 1009, message: 'BotNotFound' } },
  });
  await screen.findByText('Nothing to show right now. Please try again later.');
  expect(screen.queryByText('by Robin')).toBeNull();
});

test('does not load a visible role again when the network returns', async () => {
  const read = jest.fn().mockReturnValueOnce({ body: bot }).mockReturnValue({ status: 502 });
  await open(`${PAGE}&from=discover-role`, { 'GET /v1/bot/b0': read });
  await screen.findByText('by Robin');
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  await act(async () => {
    onlineManager.setOnline(false);
    onlineManager.setOnline(true);
    await jest.advanceTimersByTimeAsync(100);
  });
  expect(read).toHaveBeenCalledTimes(1);
});

test('a name that changes while the page is open does not count as another page view', async () => {
  cacheRole();
  const pageView = jest.spyOn(sensorTrack, 'pageView');
  await open(`${PAGE}&from=discover-role`, {
    'GET /v1/bot/b0': { body: { ...bot, nickname: 'Countess Ada', creatorName: 'Robin R.' } },
  });
  await screen.findByText('by Robin R.');
  expect(pageView).toHaveBeenCalledTimes(1);
});

test('a link to another role counts as a new visit while the page is open', async () => {
  await open(PAGE, { 'GET /v1/bot/b1': { body: { ...bot, id: 'b1', nickname: 'Eve' } } });
  await waitFor(() => expect(getReportedVisits()).toHaveLength(1));
  act(() => router.setParams({ botId: 'b1' }));
  await waitFor(() => expect(getReportedVisits()).toHaveLength(2));
});
