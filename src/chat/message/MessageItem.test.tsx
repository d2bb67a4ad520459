import { fireEvent, render, screen, within } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { atomStore, editModalAtom, favoritesAtom } from '@/core/state';
import type { Contact, FavoriteItem, LocalMessage } from '@/model';
import { ThemeProvider } from '@/ui/theme';
import { MessageItem, type MessageItemProps } from './MessageItem';

const mockPermissions = { allowDangerousEdit: true };
jest.mock('@/core/profile', () => ({
  useProfile: () => ({
    profile: { id: 'u1', uid2: 'u1-linked', name: 'Me', permissionDetails: mockPermissions },
  }),
  getUserId: () => 'u1',
}));
jest.mock('@/platform/audio', () => ({
  useVoiceClipPlayer: () => ({ toggle: jest.fn(), pause: jest.fn() }),
  checkLocalFileExists: async () => true,
}));
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useFocusEffect: jest.requireActual('react').useEffect,
  usePathname: () => '/chat',
  router: { navigate: jest.fn() },
}));

const handlers = {
  resendMessage: jest.fn(),
  deleteMessage: jest.fn(),
  editMessage: jest.fn(),
  retryMessage: jest.fn(),
  onRecallMessage: jest.fn(),
  onQuote: jest.fn(),
};
const mika: Contact = { id: 'mika', name: 'Mika' };
const t = (key: string, values?: object): string => i18n.t(key, { ...values });

function renderMessage(
  content: string | object,
  message: Partial<LocalMessage> = {},
  extraProps: Partial<MessageItemProps> = {},
) {
  const fullMessage: LocalMessage = {
    id: 'm1',
    role: 'user',
    content: typeof content === 'string' ? content : JSON.stringify(content),
    createdAt: Date.now(),
    syncStatus: 'synced',
    ...message,
  };
  render(
    <ThemeProvider>
      <MessageItem
        message={fullMessage}
        contact={mika}
        unread={false}
        {...handlers}
        {...extraProps}
      />
    </ThemeProvider>,
  );
  return fullMessage;
}

const longPress = (target: Parameters<typeof fireEvent>[0]) =>
  fireEvent(target, 'longPress', {
    nativeEvent: { pageX: 50, pageY: 50 },
    currentTarget: { measureInWindow: (tell: (...at: number[]) => void) => tell(0, 300, 100, 40) },
  });

const getMenu = (): string[] =>
  screen.queryAllByRole('menuitem').map((item) => within(item).getByText(/./).props.children);

afterEach(() => atomStore.set(favoritesAtom, []));

test('a failed message can be sent again', () => {
  const message = renderMessage('hi', {}, { delivery: 'failed' });
  fireEvent.press(screen.getByRole('button', { name: t('发送失败，重试') }));
  expect(handlers.resendMessage).toHaveBeenCalledWith(message);
});

test('an invisible message of a role shows neither the date nor the unread divider', () => {
  const flags = { showTimeMsg: true, showUnreadDivider: true };
  const divider = t('以下为尚未阅读的消息');
  renderMessage({ type: 'ban' }, { role: 'assistant' }, flags);
  expect(screen.queryByText(divider)).toBeNull();
  renderMessage({ type: 'text', content: 'hi' }, { role: 'assistant' }, flags);
  expect(screen.getByText(divider)).toBeTruthy();
});

test('VoiceOver nudges a role with one press on its avatar', () => {
  const handleSendTap = jest.fn();
  renderMessage({ type: 'text', content: 'hi' }, { role: 'assistant' }, { handleSendTap });
  fireEvent(screen.getByRole('button', { name: `${t('拍一拍')} Mika` }), 'accessibilityTap');
  expect(handleSendTap).toHaveBeenCalledTimes(1);
});

const transfer = { type: 'transfer', id: 't1', amount: 5, receiverRoleId: 'mika' };
const byUser = { ...transfer, transferRoleId: 'u1-linked' };
const byRole = { ...transfer, transferRoleId: 'mika' };

test.each([
  ['user', '42', '42'],
  ['user', { type: 'pat_user' }, '{"type":"pat_user"}'],
  ['user', { type: 'text', content: 'with a quote' }, 'with a quote'],
  ['user', { type: 'red_packet' }, t('你领取了 {{name}} 的红包', { name: 'Mika' })],
  ['user', { type: 'user_image', status: 'recognizing' }, t('上传中...')],
  ['user', { type: 'user_image', status: 'completed' }, t('图片不见了')],
  ['user', byUser, '0.05'],
  ['user', { ...byUser, status: 'pending' }, t('你发起了一笔转账')],
  ['user', { ...byUser, status: 'pending', note: 'tea' }, 'tea'],
  ['user', { ...byUser, status: 'received' }, t('已被接收')],
  ['user', { ...byRole, status: 'rejected' }, t('已退还')],
  ['assistant', { ...byRole, status: 'pending' }, t('请收款')],
  ['assistant', { ...byRole, status: 'rejected' }, t('已被退还')],
  ['assistant', { ...byUser, status: 'received' }, t('已收款')],
] as const)('a message of the %s with the content %j', (role, content, shown) => {
  renderMessage(content, { role });
  expect(screen.getByText(shown)).toBeTruthy();
});

describe('the menu of a message', () => {
  const text = { type: 'text', content: 'hello' };
  const image = { type: 'user_image', imageUri: 'file:///a.jpg' };
  const expiredForRecall = { createdAt: Date.now() - 120_001 };
  const local = { syncStatus: 'local' } as const;
  const assistant = { role: 'assistant' } as const;
  const withRetry = { retryEnabled: true };
  const picture = () => screen.getByRole('button', { name: t('查看图片') });
  const words = () => screen.getByText('hello');
  const recalled = { type: 'recalled_message', originalType: 'text', originalPayload: text };

  test.each([
    ['a text of the user', text, {}, {}, words, '编辑 撤回 删除 复制 引用 收藏'],
    [
      'the last text of the user, too old to recall',
      text,
      expiredForRecall,
      withRetry,
      words,
      '编辑 删除 重新生成 复制 引用 收藏',
    ],
    ['a text that exists only on this device', text, local, {}, words, '编辑 撤回 删除 复制 引用'],
    ['a recalled text', recalled, {}, withRetry, words, '删除 复制'],
    [
      'an image of the user',
      { ...image, status: 'completed' },
      {},
      {},
      picture,
      '撤回 删除 引用 收藏',
    ],
    ['an image that failed', { ...image, status: 'failed' }, {}, withRetry, picture, '删除 收藏'],
    [
      'a text of a role',
      text,
      assistant,
      withRetry,
      words,
      '编辑 删除 重新生成 翻译 复制 引用 收藏',
    ],
    [
      'a text of the official assistant',
      text,
      assistant,
      { ...withRetry, contact: { id: 'official-assistant', name: 'News' } },
      words,
      '重新生成 翻译 复制',
    ],
    [
      'a transfer from a role',
      { ...byRole, status: 'pending' },
      assistant,
      withRetry,
      () => screen.getByText('0.05'),
      '删除 引用 收藏',
    ],
  ])('has the right entries for %s', (_, content, message, extraProps, find, entries) => {
    renderMessage(content, message, extraProps);
    longPress(find());
    expect(getMenu()).toEqual(entries.split(' ').map((entry) => t(entry)));
  });

  test('favorites can be removed, and editing requires a permission', () => {
    atomStore.set(favoritesAtom, [{ messageId: 'm1' } as FavoriteItem]);
    mockPermissions.allowDangerousEdit = false;
    renderMessage(text);
    longPress(words());
    expect(getMenu()).toContain(t('取消收藏'));
    expect(getMenu()).not.toContain(t('编辑'));
    mockPermissions.allowDangerousEdit = true;
  });

  test('"edit" closes the menu and opens the edit sheet', () => {
    const quotedMessage = { id: 'm0' };
    renderMessage({ ...text, quotedMessage });
    longPress(words());
    fireEvent.press(screen.getByText(t('编辑')));
    expect(getMenu()).toEqual([]);
    expect(atomStore.get(editModalAtom)).toEqual({
      visible: true,
      content: 'hello',
      msgId: 'm1',
      quotedMessage,
    });
  });
});
