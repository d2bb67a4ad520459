import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { atom } from 'jotai';
import { createRef } from 'react';
import { Text } from 'react-native';
import { MessageType } from '@/ai';
import { i18n } from '@/core/i18n';
import {
  configAtom,
  DEFAULT_CHAT_CONFIG,
  inputModeAtom,
  selectedTopicAtom,
  store,
} from '@/core/state';
import type { QuotedMessage } from '@/model';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import { ChatGlassBar } from './ChatGlassBar';
import { ChatLegacyBar } from './ChatLegacyBar';
import type { ChatBarHandle, ChatBarProps } from './types';

let mockPath = '/chat';
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => mockPath,
  // A screen that is kept ready has no options.
  useNavigation: () => ({ getState: () => ({ routeNames: ['chat/index', 'gift-shop/index'] }) }),
  useFocusEffect: () => undefined,
}));
jest.mock('@/core/balance', () => ({
  useAssets: () => ({ assets: { asset: { balance: 7 } }, balance: 7 }),
}));
jest.mock('@/platform/audio', () => ({ microphone: { isAllowed: async () => false } }));
jest.mock('./bar/ModelPill', () => ({ ModelPill: () => null }));
const mockDraw = jest.fn();
jest.mock('@/ui/kit/Button', () => {
  const { Button } = jest.requireActual('@/ui/kit/Button');
  const Counted = (props: object) => {
    mockDraw();
    return <Button {...props} />;
  };
  return { Button: Counted };
});
jest.mock('./stickers/StickerPicker', () => ({
  StickerPicker: ({ onSendSticker }: { onSendSticker: (sticker: object) => void }) => {
    const { Text: Sticker } = jest.requireActual('react-native');
    return <Sticker onPress={() => onSendSticker({ id: 'cat' })}>cat</Sticker>;
  },
}));

const quote: QuotedMessage = {
  id: 'q1',
  role: 'assistant',
  type: 'text',
  senderName: 'Noa',
  senderId: 'noa',
  previewText: 'hi',
};

const field = () => screen.getByLabelText(i18n.t('输入消息...'));
const write = (text: string) => fireEvent.changeText(field(), text);
const pressReturn = () => act(async () => void fireEvent(field(), 'submitEditing'));
const press = (label: string) => fireEvent.press(screen.getByLabelText(i18n.t(label)));

function open({
  answer = () => 'm1',
  ...props
}: Partial<ChatBarProps> & { answer?: () => unknown } = {}) {
  const handleSubmit = jest.fn((..._text: unknown[]) => answer());
  const given = { chatId: 'noa', draft: atom(''), onFocus: jest.fn(), ...props, handleSubmit };
  render(
    <ThemeProvider>
      <ChatLegacyBar {...given} />
    </ThemeProvider>,
  );
  return given;
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  mockPath = '/chat';
  store.set(inputModeAtom, 'text');
  store.set(configAtom, DEFAULT_CHAT_CONFIG);
});
afterEach(() => jest.useRealTimers());

test('a text leaves once, however often it is sent, and blanks never do', async () => {
  const { handleSubmit } = open();
  write(' hello ');
  await pressReturn();
  await pressReturn();
  write('   ');
  await pressReturn();
  expect(handleSubmit.mock.calls).toEqual([['hello', 7, MessageType.Text, {}]]);
  expect(field().props.value).toBe('');
});

test.each([
  ['at once', () => false],
  ['later', async () => false],
])('a text that is refused %s is there again, and its quote stays', async (_, answer) => {
  const onClearQuote = jest.fn();
  const { handleSubmit } = open({
    answer,
    quotedMessage: quote,
    onClearQuote,
  });
  write('hello');
  await pressReturn();
  expect(field().props.value).toBe('hello');
  expect(onClearQuote).not.toHaveBeenCalled();
  await pressReturn();
  expect(handleSubmit).toHaveBeenCalledTimes(2);
});

test('what is typed draws no more than the field, and can be sent', () => {
  const { handleSubmit } = open();
  write('h');
  mockDraw.mockClear();
  write('hello');
  expect(field().props.value).toBe('hello');
  expect(mockDraw).not.toHaveBeenCalled();
  fireEvent.press(screen.getByText(i18n.t('发送')));
  expect(handleSubmit).toHaveBeenCalledTimes(1);
  expect(screen.queryByText(i18n.t('发送'))).toBeNull();
});

test.each([
  ['legacy', ChatLegacyBar],
  ['glass', ChatGlassBar],
])('another role finds the %s controls as they are, and they serve it', (_, Bar) => {
  const handlers = { handleSendSticker: jest.fn(), handleSendRecognition: jest.fn() };
  const draw = (chatId: string, onPanelOpen?: () => void) => (
    <ThemeProvider>
      <Bar
        {...handlers}
        chatId={chatId}
        draft={atom('')}
        onFocus={jest.fn()}
        onPanelOpen={onPanelOpen}
        handleSubmit={jest.fn()}
      />
    </ThemeProvider>
  );
  render(draw('noa'));
  mockDraw.mockClear();
  const onPanelOpen = jest.fn();
  screen.rerender(draw('mia', onPanelOpen));
  expect(mockDraw).not.toHaveBeenCalled();
  press('表情');
  expect(onPanelOpen).toHaveBeenCalledTimes(1);
});

test('a text that is too long stays', async () => {
  const { handleSubmit } = open();
  write('x'.repeat(301));
  await pressReturn();
  expect(field().props.value).toHaveLength(301);
  expect(toast.error).toHaveBeenCalled();
  expect(handleSubmit).not.toHaveBeenCalled();
});

test('a topic is sent with the quote in the chat with a role, and leaves the draft alone', async () => {
  mockPath = '/chat/group';
  store.set(selectedTopicAtom, { id: 3, content: ' What is home? ' });
  const sent = { quotedMessage: quote, onClearQuote: jest.fn() };
  const { handleSubmit } = open(sent);
  write('my own words');
  await act(async () => void jest.runAllTimers());
  expect(handleSubmit).not.toHaveBeenCalled();

  screen.unmount();
  mockPath = '/chat';
  const next = open({ ...sent, draft: atom('my own words') });
  await act(async () => void jest.runAllTimers());
  const topic = { id: 3, content: ' What is home? ' };
  expect(next.handleSubmit.mock.calls).toEqual([
    ['What is home?', 7, MessageType.Text, { quotedMessage: quote, topic }],
  ]);
  expect(sent.onClearQuote).toHaveBeenCalledTimes(1);
  expect(field().props.value).toBe('my own words');
  expect(store.get(selectedTopicAtom)).toBeNull();
});

test('stickers need a pause between them', () => {
  const handleSendSticker = jest.fn();
  open({ handleSendSticker });
  press('表情');
  for (const wait of [0, 300, 100]) {
    jest.advanceTimersByTime(wait);
    fireEvent.press(screen.getByText('cat'));
  }
  expect(handleSendSticker).toHaveBeenCalledTimes(2);
});

test('the voice mode can be kept ready for the next chat, and a panel ends it', () => {
  const onPanelOpen = jest.fn();
  open({ onPanelOpen, handleSendSticker: jest.fn(), handleSendRecognition: jest.fn() });
  press('语音输入');
  expect(screen.queryByLabelText(i18n.t('输入消息...'))).toBeNull();
  press('表情');
  expect(onPanelOpen).toHaveBeenCalledTimes(1);
  expect(store.get(inputModeAtom)).toBe('text');
  expect(field()).toBeTruthy();
});

test.each([
  ['known', 4],
  ['not yet told by the browser', 3],
])('who is chosen after an "@" takes its place: the cursor is %s', (_, cursor) => {
  const onMentionTrigger = jest.fn();
  const ref = createRef<ChatBarHandle>();
  open({ ref, onMentionTrigger, mentions: ['Anna'] });
  write('hi @');
  write('hi @A');
  write('hi @');
  expect(onMentionTrigger).toHaveBeenCalledTimes(1);
  fireEvent(field(), 'selectionChange', {
    nativeEvent: { selection: { start: cursor, end: cursor } },
  });
  act(() => ref.current?.insertText('@Anna '));
  expect(field().props.value).toBe('hi @Anna ');
  // One key deletes all of it.
  write('hi @Anna');
  expect(field().props.value).toBe('hi ');
});

test('the role answers once the user has stopped writing', () => {
  store.set(configAtom, (config) => ({ ...config, replyMode: 'wait', waitTime: 0 }));
  const handleGenerate = jest.fn();
  open({ handleGenerate });
  write('a');
  jest.advanceTimersByTime(2900);
  write('ab');
  jest.advanceTimersByTime(2900);
  expect(handleGenerate).not.toHaveBeenCalled();
  jest.advanceTimersByTime(100);
  expect(handleGenerate).toHaveBeenCalledTimes(1);
});

test('only what can be sent is offered', () => {
  open();
  expect(screen.queryByLabelText(i18n.t('表情'))).toBeNull();
  expect(screen.queryByLabelText(i18n.t('语音输入'))).toBeNull();
  press('更多功能');
  expect(screen.getByText(i18n.t('礼物商店'))).toBeTruthy();
  expect(screen.queryByText(i18n.t('图片'))).toBeNull();
  expect(screen.queryByText(i18n.t('转账'))).toBeNull();
});

test('a group has a menu of its own', () => {
  const handleSendImage = jest.fn();
  open({
    handleSendImage,
    renderActionMenu: ({ onImageSelected }) => (
      <Text onPress={() => onImageSelected('a.jpg')}>own</Text>
    ),
  });
  press('更多功能');
  fireEvent.press(screen.getByText('own'));
  expect(handleSendImage).toHaveBeenCalledWith('a.jpg', undefined);
});
