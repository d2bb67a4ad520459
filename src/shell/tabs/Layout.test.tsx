import { router } from 'expo-router';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { Tabs } from 'react-native-screens';
import '@/core/i18n';
import { isRegisteringAtom } from '@/account/register/registration';
import { atomStore, momentsAtom, momentsNotificationsAtom, SyncStorage } from '@/core/state';
import type { MomentItem, MomentsNotification } from '@/model';
import { isChatGlassEffectAvailable } from '@/platform/device/chatGlassEffect';
import { Layout } from './Layout';
import { adaptPageToIosTabBar } from './adaptPageToIosTabBar';
import { useTabBarBadge } from './useTabBarBadge';

jest.mock('@/platform/device/chatGlassEffect', () => ({ isChatGlassEffectAvailable: jest.fn() }));
jest.mock('../later/lazyComponents', () => ({ createPreloadedComponent: () => () => null }));

let unread: number | string = 0;
const Messages = () => {
  useTabBarBadge(unread);
  return <Text>chats</Text>;
};
const routes = {
  '(tabs)/_layout': Layout,
  '(tabs)/index': adaptPageToIosTabBar(Messages),
  '(tabs)/discover-role': () => null,
  '(tabs)/moments': () => null,
  '(tabs)/me': adaptPageToIosTabBar(() => <Text>own page</Text>),
  'setting/sign-in': () => <Text>sign in</Text>,
  'register/username': () => <Text>nickname</Text>,
};

beforeEach(() => SyncStorage.removeItem('accessToken'));

test.each(['/', '/me'])('%s redirects signed-out users to the sign-in', (initialUrl) => {
  const { getPathname } = renderRouter(routes, { initialUrl });
  expect(getPathname()).toBe('/setting/sign-in');
  expect(screen.queryByText('chats')).toBeNull();
});

test('a new user who closed the app during the registration continues there', () => {
  SyncStorage.setItem('accessToken', 'token');
  atomStore.set(isRegisteringAtom, true);
  const { getPathname } = renderRouter(routes, { initialUrl: '/' });
  expect(getPathname()).toBe('/register/username');
  atomStore.set(isRegisteringAtom, false);
});

test.each([
  [0, null],
  [7, '7'],
  ['99+', '99+'],
])('the Messages tab shows %s unread messages', async (count, badge) => {
  unread = count;
  SyncStorage.setItem('accessToken', 'token');
  const { getPathname } = renderRouter(routes, { initialUrl: '/' });
  await act(async () => undefined);
  expect(getPathname()).toBe('/');
  expect(screen.getByText('chats')).toBeTruthy();
  expect(screen.queryByText(/^\d+\+?$/)?.props.children ?? null).toBe(badge);
});

test.each([
  [
    'likes of the user’s moments',
    [
      ['like', 'own'],
      ['like', 'own'],
      ['new_moment', 'm'],
    ],
    '2',
  ],
  ['no number for new moments', [['new_moment', 'm']], null],
])('the Moments tab shows %s', async (_, notifications, badge) => {
  unread = 0;
  SyncStorage.setItem('accessToken', 'token');
  SyncStorage.setItem('user_id', 'anna');
  atomStore.set(momentsAtom, [{ id: 'own', userId: 'anna' }] as MomentItem[]);
  atomStore.set(
    momentsNotificationsAtom,
    notifications.map(
      ([type, momentId]) => ({ type, momentId, userId: 'noa' }) as MomentsNotification,
    ),
  );
  renderRouter(routes, { initialUrl: '/' });
  await act(async () => undefined);
  expect(screen.queryByText(/^\d+\+?$/)?.props.children.toString() ?? null).toBe(badge);
});

test('newer iPhones show the same tabs in the system’s tab bar', async () => {
  jest.mocked(isChatGlassEffectAvailable).mockReturnValue(true);
  unread = '99+';
  SyncStorage.setItem('accessToken', 'token');
  const { getPathname } = renderRouter(routes, { initialUrl: '/' });
  await act(async () => undefined);
  expect(getPathname()).toBe('/');
  expect(screen.getByText('chats')).toBeTruthy();
  expect(!!screen.queryByText('own page')).toBe(false);
  const tabs = screen.UNSAFE_getAllByType(Tabs.Screen).map(({ props }) => props);
  expect(tabs.map(({ title, badgeValue }) => [title, badgeValue])).toEqual([
    ['Messages', '99+'],
    ['Discover', undefined],
    ['Moments', ' '],
    ['Me', undefined],
  ]);
  // The icons must be template images, because the system adapts only the colour of such images.
  // Other icons would be black on a dark bar.
  expect(tabs.map(({ ios }) => ios.icon.type)).toEqual(Array(4).fill('templateSource'));

  act(() => router.navigate('/me'));
  expect(screen.getByText('own page')).toBeTruthy();
});
