import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, waitFor } from '@testing-library/react-native';
import { router } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import type { ComponentType } from 'react';
import { Alert, Text, type AlertButton } from 'react-native';
import { apiClient } from '@/core/api';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { atomStore, contactsAtom, pendingBubbleChangeAtom, SyncStorage } from '@/core/state';
import type { Contact } from '@/model';
import type { ChatPersonalization } from '@/store/sync';
import { ThemeProvider } from '@/ui/theme';
import { chatStyleConfigMapAtom } from '../message/style/chatStyle';
import { ChatBubble } from './bubble/ChatBubble';
import { toCustomChatBubbleConfig } from './bubble/customColors';
import { ReadReceiptStyle } from './receipt/ReadReceiptStyle';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), put: jest.fn() },
}));

// The router's testing library mocks Reanimated without this hook, so add it to the mock.
Object.assign(jest.requireMock('react-native-reanimated'), { useReducedMotion: () => true });

const alert = jest.spyOn(Alert, 'alert').mockImplementation();
const t = (key: string) => i18n.t(key);
const SAVE = 0;
const DISCARD = 1;

const bubbles = [
  { id: 'unknown', code: 'chat_bubble_of_tomorrow', name: 'Tomorrow' },
  { id: 'mint', code: 'chat_bubble_mint', name: 'Mint', description: 'Cool' },
  { id: 'sky', code: 'chat_bubble_clear_sky', name: 'Sky' },
];
const receipts = [
  { id: 'ring', code: 'read_style_hollow_circle', name: 'Ring' },
  { id: 'inside', code: 'read_style_inline_check', name: 'Inside' },
];

/** The style that is stored on the simulated server. */
let savedStyle: ChatPersonalization;
/** Whether all GET requests fail, except those for the lists of selectable shop items. */
let isDown = false;
const put = jest.mocked(apiClient.put).mockImplementation(async (_, body) => {
  savedStyle = { ...savedStyle, ...JSON.parse(JSON.stringify(body)) };
});
jest.mocked(apiClient.get).mockImplementation(async (path, query) => {
  const { type } = query as { type?: string };
  if (isDown && !type) throw new Error('down');
  if (!path.includes('store')) return savedStyle;
  return {
    items: type ? (type === 'CHAT_BUBBLE_STYLE' ? bubbles : receipts) : [...bubbles, ...receipts],
  };
});

async function open(Screen: ComponentType, address: string, before: ChatPersonalization = {}) {
  savedStyle = before;
  const page = () => (
    <ThemeProvider>
      <QueryClientProvider client={queryClient}>
        <Screen />
      </QueryClientProvider>
    </ThemeProvider>
  );
  const { getPathname } = renderRouter({ index: () => <Text>list</Text>, style: page });
  act(() => router.push(`/style${address}`));
  await screen.findAllByRole('radio');
  return getPathname;
}

const press = (name: string, role: 'button' | 'radio' | 'tab' = 'button') =>
  fireEvent.press(screen.getByRole(role, { name }));
const answerAlert = async (index: number) => {
  const buttons = alert.mock.lastCall?.[2] as AlertButton[];
  await act(async () => buttons[index]?.onPress?.());
};
const getSent = () => JSON.parse(JSON.stringify(put.mock.lastCall?.[1]));

/** Changes a colour of the user's bubbles, which come first on the screen. */
const chooseColor = (field: string, color: string) => {
  fireEvent.press(screen.getAllByRole('button', { name: new RegExp(`^${t(field)}`) })[0]!);
  fireEvent.changeText(screen.getByLabelText(t('颜色代码')), color);
  press(t('确认'));
};

beforeEach(() => {
  jest.clearAllMocks();
  queryClient.clear();
  queryClient.setDefaultOptions({ queries: { retry: false } });
  SyncStorage.setItem('accessToken', 'token');
  atomStore.set(contactsAtom, [{ id: 'mika', name: 'Mika', cid: 'c1' } as Contact]);
  atomStore.set(pendingBubbleChangeAtom, null);
  atomStore.set(chatStyleConfigMapAtom, {});
});

test('saving a shop bubble keeps the receipt style, and the role will mention the bubble', async () => {
  const getPathname = await open(ChatBubble, '?id=mika', { readStyleItemId: 'ring' });
  expect(screen.getByRole('radio', { checked: true })).toHaveAccessibleName('Mint');
  // Another device changes the receipt style while this screen is open.
  savedStyle = { readStyleItemId: null };
  press('Sky', 'radio');
  press(t('保存'));
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getSent()).toEqual({
    cid: 'c1',
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: 'sky',
    readStyleItemId: null,
  });
  expect(atomStore.get(pendingBubbleChangeAtom)).toEqual({ contactId: 'mika', name: 'Sky' });
});

test('in groups, no role will mention the new bubble', async () => {
  const getPathname = await open(ChatBubble, '?id=g&cid=c2&itemId=sky');
  press(t('保存'));
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getSent()).toMatchObject({ cid: 'c2', chatBubbleItemId: 'sky' });
  expect(atomStore.get(pendingBubbleChangeAtom)).toBeNull();
});

test('leaving with unsaved colours asks the user, and one changed colour saves all six', async () => {
  const getPathname = await open(ChatBubble, '?id=mika', {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: 'sky',
  });
  expect(screen.getByRole('button', { name: t('使用中') })).toBeDisabled();
  press(t('自定义气泡'), 'tab');
  chooseColor('背景颜色', '#112233');
  press(t('气泡商店'), 'tab');
  await answerAlert(DISCARD);
  expect(screen.getByRole('radio', { checked: true })).toHaveAccessibleName('Sky');

  press(t('自定义气泡'), 'tab');
  chooseColor('背景颜色', '#445566');
  act(() => router.back());
  expect(getPathname()).toBe('/style');
  await answerAlert(SAVE);
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getSent()).toEqual({
    cid: 'c1',
    chatBubbleSource: 'CUSTOM',
    customChatBubbleConfig: {
      leftBubble: { backgroundColor: '#ffffff', borderColor: '#EADDD9', textColor: '#3A2E2E' },
      rightBubble: { backgroundColor: '#445566', borderColor: '#ff9cbe', textColor: '#ffffff' },
    },
  });
  expect(atomStore.get(pendingBubbleChangeAtom)).toBeNull();
});

test('a reset restores the default bubbles, and a failed save keeps the changes', async () => {
  const side = { backgroundColor: '#112233', borderColor: '#112233', textColor: '#112233' };
  const getPathname = await open(ChatBubble, '?id=mika', {
    chatBubbleSource: 'CUSTOM',
    customChatBubbleConfig: { leftBubble: side, rightBubble: side },
  });
  press(t('自定义气泡'), 'tab');
  expect(screen.getByRole('button', { name: t('保存') })).toBeDisabled();
  press(t('重置'));
  put.mockRejectedValueOnce(new Error('down'));
  press(t('保存'));
  await waitFor(() => expect(screen.getByRole('button', { name: t('保存') })).toBeEnabled());
  expect(getPathname()).toBe('/style');
  act(() => router.back());
  await answerAlert(SAVE);
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getSent()).toEqual({ cid: 'c1', chatBubbleSource: 'DEFAULT' });
});

test('the screen stays open while colours are being saved, and if they change meanwhile', async () => {
  const getPathname = await open(ChatBubble, '?id=mika');
  press(t('自定义气泡'), 'tab');
  chooseColor('背景颜色', '#112233');
  const saveButton = screen.getByRole('button', { name: t('保存') });
  await waitFor(() => expect(saveButton).toBeEnabled());
  let finishSaving = () => {};
  put.mockReturnValueOnce(new Promise((resolve) => (finishSaving = () => resolve(undefined))));
  fireEvent.press(saveButton);
  await waitFor(() => expect(put).toHaveBeenCalledTimes(1));
  act(() => router.back());
  expect(getPathname()).toBe('/style');
  press(t('重置'));
  await act(async () => finishSaving());
  expect(getPathname()).toBe('/style');
});

test('saving a shop bubble does not close the tab with custom colours', async () => {
  const getPathname = await open(ChatBubble, '?id=mika');
  let finishSaving = () => {};
  put.mockReturnValueOnce(new Promise((resolve) => (finishSaving = () => resolve(undefined))));
  press(t('保存'));
  await waitFor(() => expect(put).toHaveBeenCalledTimes(1));
  press(t('自定义气泡'), 'tab');
  await act(async () => finishSaving());
  expect(getPathname()).toBe('/style');
});

test('colours that cannot be saved yet do not keep the screen open', async () => {
  atomStore.set(contactsAtom, [{ id: 'mika', name: 'Mika' } as Contact]);
  const getPathname = await open(ChatBubble, '?id=mika');
  press(t('自定义气泡'), 'tab');
  chooseColor('背景颜色', '#112233');
  act(() => router.back());
  expect(getPathname()).toBe('/');
});

test('colours that failed to load cannot be overwritten, and can be loaded again', async () => {
  isDown = true;
  const getPathname = await open(ChatBubble, '?id=mika', {
    chatBubbleSource: 'CUSTOM',
    customChatBubbleConfig: toCustomChatBubbleConfig({}),
  });
  press(t('自定义气泡'), 'tab');
  const retry = await screen.findByRole('button', { name: t('重试') });
  expect(screen.getByRole('button', { name: t('保存') })).toBeDisabled();
  isDown = false;
  fireEvent.press(retry);
  // The saved colours are the editor's default colours. The reset is still a change that the user
  // can save, because it removes the custom colours from the chat.
  fireEvent.press(await screen.findByRole('button', { name: t('重置') }));
  press(t('保存'));
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getSent()).toEqual({ cid: 'c1', chatBubbleSource: 'DEFAULT' });
});

test('a retry also loads the theme that the chat uses', async () => {
  isDown = true;
  await open(ChatBubble, '?id=mika', { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId: 'sky' });
  press(t('自定义气泡'), 'tab');
  const retry = await screen.findByRole('button', { name: t('重试') });
  isDown = false;
  fireEvent.press(retry);
  await screen.findByRole('button', { name: t('重置') });
  press(t('气泡商店'), 'tab');
  await waitFor(() =>
    expect(screen.getByRole('radio', { checked: true })).toHaveAccessibleName('Sky'),
  );
});

test('the saved receipt style is selected even if it loads late', async () => {
  isDown = true;
  await open(ReadReceiptStyle, '?id=mika', { readStyleItemId: 'inside' });
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  isDown = false;
  await act(() => queryClient.refetchQueries());
  await waitFor(() =>
    expect(screen.getByRole('radio', { checked: true })).toHaveAccessibleName('Inside'),
  );
});

test('saving a receipt style sends nothing else, and null for the default style', async () => {
  const getPathname = await open(ReadReceiptStyle, '?id=mika', { readStyleItemId: 'inside' });
  await waitFor(() =>
    expect(screen.getByRole('radio', { checked: true })).toHaveAccessibleName('Inside'),
  );
  expect(screen.getByRole('button', { name: t('使用中') })).toBeDisabled();
  press(t('默认'), 'radio');
  press(t('保存'));
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getSent()).toEqual({ cid: 'c1', readStyleItemId: null });
});
