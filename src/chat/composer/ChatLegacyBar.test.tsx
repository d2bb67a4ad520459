import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { atom, type PrimitiveAtom } from 'jotai';
import { createRef } from 'react';
import { Text } from 'react-native';
import { MessageType } from '@/ai';
import { i18n } from '@/core/i18n';
import {
  atomStore,
  configAtom,
  DEFAULT_CHAT_CONFIG,
  inputModeAtom,
  selectedTopicAtom,
} from '@/core/state';
import type { QuotedMessage } from '@/model';
import { imeCompositionHandler } from '@/platform/text-composition';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import { ChatGlassBar } from './ChatGlassBar';
import { ChatLegacyBar } from './ChatLegacyBar';
import type { ChatBarHandle, ChatBarProps, SubmitResult } from './types';

let mockPath = '/chat';
let mockIsFocused = true;
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => mockPath,
  // Leave out `setOptions`, so that the tests fail if the composer calls it while rendering. On a
  // screen that is rendered in advance, such a call crashes the app.
  useNavigation: () => ({
    getState: () => ({ routeNames: ['chat/index', 'gift-shop/index'] }),
    isFocused: () => mockIsFocused,
  }),
  useFocusEffect: () => undefined,
}));
jest.mock('@/core/balance', () => ({
  useAssets: () => ({ assets: { asset: { balance: 7 } }, balance: 7 }),
}));
jest.mock('@/platform/audio', () => ({
  deviceMicrophone: { isAllowed: async () => false },
}));
jest.mock('./bar/AiModelButton', () => ({ AiModelButton: () => null }));
const mockButtonRender = jest.fn();
jest.mock('@/ui/kit/Button', () => {
  const { Button } = jest.requireActual('@/ui/kit/Button');
  const CountedButton = (props: object) => {
    mockButtonRender();
    return <Button {...props} />;
  };
  return { Button: CountedButton };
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

const getField = () => screen.getByLabelText(i18n.t('输入消息...'));
const type = (text: string) => fireEvent.changeText(getField(), text);
const pressReturn = () => act(async () => void fireEvent(getField(), 'submitEditing'));
const press = (label: string) => fireEvent.press(screen.getByLabelText(i18n.t(label)));

function open({
  submit = () => 'm1',
  ...props
}: Partial<ChatBarProps> & { submit?: () => SubmitResult | Promise<SubmitResult> } = {}) {
  const handleSubmit = jest.fn((..._text: unknown[]) => submit());
  const barProps = { chatId: 'noa', draft: atom(''), onFocus: jest.fn(), ...props, handleSubmit };
  render(
    <ThemeProvider>
      <ChatLegacyBar {...barProps} />
    </ThemeProvider>,
  );
  return barProps;
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  mockPath = '/chat';
  mockIsFocused = true;
  atomStore.set(inputModeAtom, 'text');
  atomStore.set(configAtom, DEFAULT_CHAT_CONFIG);
});
afterEach(() => jest.useRealTimers());

test('a text is sent once, even after two presses, and a blank text is not sent', async () => {
  const { handleSubmit } = open();
  type(' hello ');
  await pressReturn();
  await pressReturn();
  type('   ');
  await pressReturn();
  expect(handleSubmit.mock.calls).toEqual([['hello', 7, MessageType.Text, {}]]);
  expect(getField().props.value).toBe('');
});

test.each<[string, () => SubmitResult | Promise<SubmitResult>]>([
  ['immediately', () => false],
  ['after a wait', () => Promise.resolve(false as const)],
  ['by an error', () => Promise.reject(new Error('down'))],
])('a text that is refused %s returns to the field and keeps its quote', async (_, submit) => {
  allowLogs('[composer] sendDraft');
  const onClearQuote = jest.fn();
  const { handleSubmit } = open({
    submit,
    quotedMessage: quote,
    onClearQuote,
  });
  type('hello');
  await pressReturn();
  expect(getField().props.value).toBe('hello');
  expect(onClearQuote).not.toHaveBeenCalled();
  await pressReturn();
  expect(handleSubmit).toHaveBeenCalledTimes(2);
});

test.each([
  ['still open', false],
  ['replaced by another chat', true],
])('a text that could not be sent returns to its own chat, which is %s', async (_, isReplaced) => {
  const insertIntoField = jest.spyOn(imeCompositionHandler, 'insertPrefix');
  let refuse = () => {};
  const { draft, ...barProps } = open({
    submit: () => new Promise((resolve) => (refuse = () => resolve(false))),
  });
  type('hello');
  await pressReturn();
  if (isReplaced) {
    screen.rerender(
      <ThemeProvider>
        <ChatLegacyBar {...barProps} chatId="mia" draft={atom('')} />
      </ThemeProvider>,
    );
  }
  await act(async () => refuse());
  expect(atomStore.get(draft)).toBe('hello');
  expect(insertIntoField).toHaveBeenCalledTimes(isReplaced ? 0 : 1);
});

test('a quote that the user chooses while a message is being stored stays', async () => {
  let finish = (_messageId: string) => {};
  const barProps = open({
    submit: () => new Promise((resolve) => (finish = resolve)),
    quotedMessage: quote,
    onClearQuote: jest.fn(),
  });
  type('hello');
  await pressReturn();
  screen.rerender(
    <ThemeProvider>
      <ChatLegacyBar {...barProps} quotedMessage={{ ...quote, id: 'q2' }} />
    </ThemeProvider>,
  );
  await act(async () => finish('m1'));
  expect(barProps.onClearQuote).not.toHaveBeenCalled();
});

test('typing re-renders only the text field, and the new text can be sent', () => {
  const { handleSubmit } = open();
  type('h');
  mockButtonRender.mockClear();
  type('hello');
  expect(getField().props.value).toBe('hello');
  expect(mockButtonRender).not.toHaveBeenCalled();
  fireEvent.press(screen.getByText(i18n.t('发送')));
  expect(handleSubmit).toHaveBeenCalledTimes(1);
  expect(screen.queryByText(i18n.t('发送'))).toBeNull();
});

test.each([
  ['legacy', ChatLegacyBar],
  ['glass', ChatGlassBar],
])('the %s controls do not re-render for another role, but call its handlers', (_, Bar) => {
  const handlers = { handleSendSticker: jest.fn(), handleSendRecognition: jest.fn() };
  const renderBar = (chatId: string, onPanelOpen?: () => void) => (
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
  render(renderBar('noa'));
  mockButtonRender.mockClear();
  const onPanelOpen = jest.fn();
  screen.rerender(renderBar('mia', onPanelOpen));
  expect(mockButtonRender).not.toHaveBeenCalled();
  press('表情');
  expect(onPanelOpen).toHaveBeenCalledTimes(1);
});

test('a text that is too long is not sent and stays in the field', async () => {
  const { handleSubmit } = open();
  type('x'.repeat(301));
  await pressReturn();
  expect(getField().props.value).toHaveLength(301);
  expect(toast.error).toHaveBeenCalled();
  expect(handleSubmit).not.toHaveBeenCalled();
});

test('a topic is sent with the quote in the visible chat with a role, and the draft stays', async () => {
  atomStore.set(selectedTopicAtom, { id: 3, content: ' What is home? ' });
  const quoteProps = { quotedMessage: quote, onClearQuote: jest.fn() };
  const otherChats = [
    { path: '/chat/group', isFocused: true },
    // A chat with another role covers this chat. Both chats have the path "/chat".
    { path: '/chat', isFocused: false },
  ];
  for (const { path, isFocused } of otherChats) {
    mockPath = path;
    mockIsFocused = isFocused;
    const { handleSubmit } = open(quoteProps);
    await act(async () => void jest.runAllTimers());
    expect(handleSubmit).not.toHaveBeenCalled();
    screen.unmount();
  }

  mockIsFocused = true;
  const next = open({ ...quoteProps, draft: atom('my own words') });
  await act(async () => void jest.runAllTimers());
  const topic = { id: 3, content: ' What is home? ' };
  expect(next.handleSubmit.mock.calls).toEqual([
    ['What is home?', 7, MessageType.Text, { quotedMessage: quote, topic }],
  ]);
  expect(quoteProps.onClearQuote).toHaveBeenCalledTimes(1);
  expect(getField().props.value).toBe('my own words');
  expect(atomStore.get(selectedTopicAtom)).toBeNull();
});

test('a topic that cannot be sent is put into the draft', async () => {
  allowLogs('[composer] sendTopic');
  atomStore.set(selectedTopicAtom, { id: 3, content: 'What is home?' });
  open({
    submit() {
      throw new Error('no database');
    },
  });
  await act(async () => void jest.runAllTimers());
  expect(getField().props.value).toBe('What is home?');
});

test('stickers that are pressed in quick succession are sent once', () => {
  const handleSendSticker = jest.fn();
  open({ handleSendSticker });
  press('表情');
  for (const wait of [0, 300, 100]) {
    jest.advanceTimersByTime(wait);
    fireEvent.press(screen.getByText('cat'));
  }
  expect(handleSendSticker).toHaveBeenCalledTimes(2);
});

test('a panel closes when its button is pressed again, or when the keyboard covers it', () => {
  // Buttons ignore a second press within a short time, so wait before the next press.
  const pressAfterDelay = (label: string) => {
    act(() => jest.advanceTimersByTime(1000));
    press(label);
  };
  open({ handleSendSticker: jest.fn() });
  pressAfterDelay('表情');
  expect(screen.getByText('cat')).toBeTruthy();
  pressAfterDelay('表情');
  act(() => jest.runAllTimers());
  expect(screen.queryByText('cat')).toBeNull();

  pressAfterDelay('表情');
  fireEvent(getField(), 'focus');
  expect(screen.getByText('cat')).toBeTruthy();
  // The panel usually closes when the keyboard has opened in front of it. No keyboard opens in this
  // test, so the panel closes after a timeout and an animation.
  act(() => jest.runAllTimers());
  act(() => jest.runAllTimers());
  expect(screen.queryByText('cat')).toBeNull();
});

test('opening a panel switches from voice messages to the text field', () => {
  const onPanelOpen = jest.fn();
  open({ onPanelOpen, handleSendSticker: jest.fn(), handleSendRecognition: jest.fn() });
  press('语音输入');
  expect(screen.queryByLabelText(i18n.t('输入消息...'))).toBeNull();
  press('表情');
  expect(onPanelOpen).toHaveBeenCalledTimes(1);
  expect(atomStore.get(inputModeAtom)).toBe('text');
  expect(getField()).toBeTruthy();
});

test.each([
  ['known', 4],
  ['not yet reported by the browser', 3],
])('a mention replaces the typed "@" when the cursor is %s', (_, cursor) => {
  const onMentionTrigger = jest.fn();
  const ref = createRef<ChatBarHandle>();
  open({ ref, onMentionTrigger, mentions: ['Anna'] });
  type('hi @');
  type('hi @A');
  type('hi @');
  expect(onMentionTrigger).toHaveBeenCalledTimes(1);
  fireEvent(getField(), 'selectionChange', {
    nativeEvent: { selection: { start: cursor, end: cursor } },
  });
  act(() => ref.current?.insertText('@Anna '));
  expect(getField().props.value).toBe('hi @Anna ');
  // The user deletes the last character of the mention. The app then deletes the whole mention.
  type('hi @Anna');
  expect(getField().props.value).toBe('hi ');
});

test('after a mention, the field takes no focus when another chat switches to text mode', () => {
  const ref = createRef<ChatBarHandle>();
  open({ ref, handleSendRecognition: jest.fn() });
  act(() => ref.current?.insertText('@Anna '));
  act(() => atomStore.set(inputModeAtom, 'voice'));
  act(() => atomStore.set(inputModeAtom, 'text'));
  expect(getField().props.autoFocus).toBe(false);
});

test.each<[string, string, (draft: PrimitiveAtom<string>) => void, number]>([
  ['opens when "@" is typed at the end', 'hello', () => type('hello@'), 1],
  ['stays closed when a deletion leaves an older "@"', 'hi @A', () => type('hi @'), 0],
  [
    'stays closed when a refused text returns to the draft',
    '',
    (draft) => act(() => atomStore.set(draft, 'hi @')),
    0,
  ],
])('the list of members %s', (_, oldDraft, change, openCount) => {
  const onMentionTrigger = jest.fn();
  const { draft } = open({ onMentionTrigger, draft: atom(oldDraft) });
  change(draft);
  expect(onMentionTrigger).toHaveBeenCalledTimes(openCount);
});

test('until the user moves the cursor, texts are inserted at the end of the draft', () => {
  const barProps = open({ draft: atom('hello') });
  press('括号');
  expect(getField().props.value).toBe('hello（）');
  screen.rerender(
    <ThemeProvider>
      <ChatLegacyBar {...barProps} chatId="mia" draft={atom('a longer text')} />
    </ThemeProvider>,
  );
  act(() => jest.advanceTimersByTime(1000));
  press('括号');
  expect(getField().props.value).toBe('a longer text（）');
});

test('in the reply mode "wait", the reply is requested when the user has stopped typing', () => {
  atomStore.set(configAtom, (config) => ({ ...config, replyMode: 'wait', waitTime: 0 }));
  const handleGenerate = jest.fn();
  open({ handleGenerate });
  type('a');
  jest.advanceTimersByTime(2900);
  type('ab');
  jest.advanceTimersByTime(2900);
  expect(handleGenerate).not.toHaveBeenCalled();
  jest.advanceTimersByTime(100);
  expect(handleGenerate).toHaveBeenCalledTimes(1);
});

test('controls without a handler are hidden', () => {
  open();
  expect(screen.queryByLabelText(i18n.t('表情'))).toBeNull();
  expect(screen.queryByLabelText(i18n.t('语音输入'))).toBeNull();
  press('更多功能');
  expect(screen.getByText(i18n.t('礼物商店'))).toBeTruthy();
  expect(screen.queryByText(i18n.t('图片'))).toBeNull();
  expect(screen.queryByText(i18n.t('转账'))).toBeNull();
});

test('a custom action menu replaces the default one', () => {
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
