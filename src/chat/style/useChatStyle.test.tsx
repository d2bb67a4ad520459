import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import type { ReactNode } from 'react';
import { apiClient } from '@/core/api';
import { queryClient } from '@/core/query';
import {
  configAtom,
  DEFAULT_CHAT_CONFIG,
  resetAll,
  atomStore,
  STORAGE_KEYS,
  SyncStorage,
} from '@/core/state';
import type { ChatPersonalization } from '@/store/sync';
import { MessageContext } from '../message/MessageContext';
import {
  clearLegacyCustomBubbleStyle,
  resetLegacyCustomBubbleStyleCache,
} from './legacyBubbleStyle';
import { useChatStyle } from './useChatStyle';
import { chatStyleConfigMapAtom } from '../message/style/chatStyle';
import { useChatStyleConfig } from '../message/style/useChatStyleConfig';

jest.mock('@/core/api', () => ({
  ...jest.requireActual('@/core/api'),
  apiClient: { get: jest.fn(), put: jest.fn() },
}));

const items = [
  { id: 'sky', code: 'chat_bubble_clear_sky', name: '' },
  { id: 'newer', code: 'chat_bubble_of_tomorrow', name: '' },
  { id: 'inside', code: 'read_style_inline_check', name: '' },
];
const side = (color: string) => ({ backgroundColor: color, borderColor: color, textColor: color });
const colors = { leftBubble: side('#111111'), rightBubble: side('#222222') };
const legacy = { selfTextColor: '#333333' };

/**
 * Renders both hooks: `useChatStyle` loads the style for the screen, and `useChatStyleConfig`
 * returns the style for each message.
 */
async function readStyle(details: ChatPersonalization | Error) {
  jest.mocked(apiClient.get).mockImplementation(async (path) => {
    if (path.includes('store')) return { items };
    if (details instanceof Error) throw details;
    return details;
  });
  const message = { id: 'm', role: 'user', content: '', createdAt: 1 } as const;
  const value = { message, editMessage: () => undefined, cid: 'group' };
  const wrapper = ({ children }: { children: ReactNode }) => (
    <QueryClientProvider client={queryClient}>
      <MessageContext value={value}>{children}</MessageContext>
    </QueryClientProvider>
  );
  const hook = renderHook(
    () => ({ ...useChatStyle('group'), row: useChatStyleConfig(), other: useChatStyleConfig('x') }),
    { wrapper },
  );
  expect(hook.result.current.row).toEqual({ readReceiptStyleKey: 'default' });
  await waitFor(() => expect(hook.result.current.isLoading).toBe(false));
  expect(hook.result.current.other).toEqual({ readReceiptStyleKey: 'default' });
  return hook;
}

beforeEach(() => {
  queryClient.clear();
  queryClient.setDefaultOptions({ queries: { retry: false } });
  resetAll();
  atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, customBubbleStyle: legacy });
  resetLegacyCustomBubbleStyleCache();
});

test.each<[string, ChatPersonalization | Error, object, boolean]>([
  [
    'a shop theme',
    { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId: 'sky', readStyleItemId: 'inside' },
    { bubbleTheme: 'clear-sky', readReceiptStyleKey: 'INLINE_CHECK' },
    false,
  ],
  [
    'a theme that this version of the app does not know',
    { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId: 'newer' },
    {},
    true,
  ],
  [
    'custom colours, with the user’s bubble on the right',
    { chatBubbleSource: 'CUSTOM', customChatBubbleConfig: colors },
    {
      customBubbleStyle: {
        selfBackgroundColor: '#222222',
        selfBorderColor: '#222222',
        selfTextColor: '#222222',
        otherBackgroundColor: '#111111',
        otherBorderColor: '#111111',
        otherTextColor: '#111111',
      },
    },
    false,
  ],
  ['custom colours that are missing', { chatBubbleSource: 'CUSTOM' }, {}, true],
  [
    'no choice, but colours stored by an earlier version of the app',
    {},
    { customBubbleStyle: legacy },
    false,
  ],
  ['an unknown receipt style', { chatBubbleSource: 'CUSTOM', readStyleItemId: 'gone' }, {}, false],
  ['a failed request', new Error('down'), {}, true],
])('rows show the style for %s', async (_, details, row, isDefault) => {
  const { result } = await readStyle(details);
  expect(result.current.row).toEqual({ readReceiptStyleKey: 'default', ...row });
  expect(result.current.resolvedStyle.isDefault).toBe(isDefault);
});

const themed: ChatPersonalization = { chatBubbleSource: 'STORE_ITEM', chatBubbleItemId: 'sky' };

test.each<[string, string, ChatPersonalization, string | undefined]>([
  ['keep their last theme if the chat’s style cannot be fetched', 'details', themed, 'clear-sky'],
  ['keep their last theme if the shop’s items cannot be fetched', 'store', themed, 'clear-sky'],
  [
    'become plain even if the shop’s items cannot be fetched',
    'store',
    { chatBubbleSource: 'DEFAULT' },
    undefined,
  ],
])('bubbles %s', async (_, path, chosen, theme) => {
  const { unmount } = await readStyle(themed);
  unmount();
  queryClient.clear();
  jest.mocked(apiClient.get).mockImplementation(async (address) => {
    if (address.includes(path)) throw new Error('down');
    return address.includes('store') ? { items } : chosen;
  });
  const { result } = renderHook(() => useChatStyle('group'), {
    wrapper: ({ children }: { children: ReactNode }) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
  await waitFor(() => expect(result.current.isLoading).toBe(false));
  expect(result.current.resolvedStyle.bubbleTheme).toBe(theme);
  expect(atomStore.get(chatStyleConfigMapAtom).group?.bubbleTheme).toBe(theme);
});

test('colours of an earlier app version are removed by the first choice and at sign-out', async () => {
  const { result } = await readStyle({ chatBubbleSource: 'DEFAULT' });
  act(clearLegacyCustomBubbleStyle);
  expect(result.current.row).toEqual({ readReceiptStyleKey: 'default' });
  expect(SyncStorage.getItem(STORAGE_KEYS.CONFIG)).not.toContain('333333');

  act(() => atomStore.set(configAtom, { ...DEFAULT_CHAT_CONFIG, customBubbleStyle: legacy }));
  act(resetLegacyCustomBubbleStyleCache);
  expect(result.current.row).toEqual({
    customBubbleStyle: legacy,
    readReceiptStyleKey: 'default',
  });
  act(() => {
    resetAll();
    resetLegacyCustomBubbleStyleCache();
  });
  expect(result.current.resolvedStyle.customBubbleStyle).toBeUndefined();
});
