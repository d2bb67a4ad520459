import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ActivityIndicator } from 'react-native';
import { atomStore, showVoiceTextAtom } from '@/core/state';
import type { LocalMessage } from '@/model';
import { deleteSoundFile, downloadSound } from '@/platform/audio';
import { ThemeProvider } from '@/ui/theme';
import type { MessageContextMenuProps } from '../menu/MessageContextMenu';
import { MessageContext } from '../MessageContext';
import { SelfMessage } from '../self/SelfMessage';
import type { AnyVoiceMessageContent } from './getVoiceMessageDetails';
import { VoiceMessage } from './VoiceMessage';

const mockMenus: MessageContextMenuProps[] = [];
jest.mock('../menu/MessageContextMenu', () => ({
  MessageContextMenu: (menu: MessageContextMenuProps) => {
    mockMenus.push(menu);
    return menu.children;
  },
}));
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useFocusEffect: jest.fn(),
}));
jest.mock('@/core/profile', () => ({ useProfile: () => ({ profile: {} }) }));
jest.mock('@/platform/audio', () => ({
  checkLocalFileExists: async () => true,
  deleteSoundFile: jest.fn(async () => undefined),
  downloadSound: jest.fn(),
  // Like the real player after a press, report "loading" while there is no URL.
  useVoiceClipPlayer: (url?: string) => ({
    toggle: () => false,
    pause: jest.fn(),
    isLoading: !url,
  }),
}));
jest.mock('../receipt/MsgTag', () => ({ MsgTag: () => null }));
jest.mock('@/core/analytics', () => ({ sensorTrack: { click: jest.fn() } }));

const onAction = jest.fn();
const handlers = {
  editMessage: onAction,
  onDelete: onAction,
  onRetry: onAction,
  onQuote: onAction,
  onRecall: onAction,
};

async function renderVoiceMessage(action: AnyVoiceMessageContent) {
  const role = action.type === 'user_voice' ? 'user' : 'assistant';
  const message: LocalMessage = { id: 'm', role, content: JSON.stringify(action), createdAt: 1 };
  render(
    <MessageContext.Provider value={{ message, ...handlers }}>
      <VoiceMessage action={action} id="m" createdAt={1} />
    </MessageContext.Provider>,
    { wrapper: ThemeProvider },
  );
  await act(async () => undefined);
}

const getOfferedActions = () =>
  Object.entries(mockMenus[0]!)
    .filter(([name, handler]) => name.startsWith('on') && handler)
    .map(([name]) => name)
    .sort();

beforeEach(() => {
  jest.clearAllMocks();
  mockMenus.length = 0;
  atomStore.set(showVoiceTextAtom, []);
});

const recording = { type: 'user_voice', url: 'file:///a.aac', duration: 4.2 } as const;
const commonActions = ['onDelete', 'onToggleFavorite'];

test.each<[string, AnyVoiceMessageContent, string[]]>([
  ['a recording during transcription', { ...recording, status: 'recognizing' }, ['onRecall']],
  ['a failed recording', { ...recording, status: 'failed' }, ['onRecall']],
  [
    'a recording of the user',
    { ...recording, status: 'completed' },
    ['onQuote', 'onRecall', 'onRetry', 'onShowVoiceText'],
  ],
  [
    'a voice message without audio',
    { type: 'voice_message', content: 'Hi' },
    ['onRetry', 'onShowVoiceText'],
  ],
])('the menu of %s has the right actions', async (_, action, more) => {
  await renderVoiceMessage(action);
  expect(getOfferedActions()).toEqual([...commonActions, ...more].sort());
});

it('rounds the duration up to seconds, and shows the transcript on demand', async () => {
  await renderVoiceMessage({
    type: 'voice_message',
    content: 'Good (softly) night',
    url: 'a',
    duration: 4.2,
  });
  fireEvent.press(screen.getByRole('button', { name: 'Voice 5"' }));
  expect(screen.queryByText('Good (softly) night')).toBeNull();
  act(() => mockMenus[0]!.onShowVoiceText?.());
  expect(screen.getByText('Good (softly) night')).toBeTruthy();
  act(() => mockMenus.findLast(({ onHideVoiceText }) => onHideVoiceText)?.onHideVoiceText?.());
  expect(screen.queryByText('Good (softly) night')).toBeNull();
});

test.each([
  ['is being generated', undefined, true],
  ['exists, even if its duration is unknown', 'file:///a.wav', false],
])('a voice message whose audio %s', async (_, url, isLoading) => {
  await renderVoiceMessage({ type: 'voice_message', content: 'Hi', url });
  expect(screen.UNSAFE_queryAllByType(ActivityIndicator)).toHaveLength(isLoading ? 1 : 0);
});

test('a recording that could not be downloaded stops loading, and a press tries again', async () => {
  const countSpinners = () => screen.UNSAFE_queryAllByType(ActivityIndicator).length;
  expectLogs('Failed to fetch a sound');
  jest.mocked(downloadSound).mockRejectedValueOnce(new Error('Offline'));
  await renderVoiceMessage({ type: 'user_voice', url: '', qiniuUrl: 'a.aac', duration: 4.2 });
  expect(countSpinners()).toBe(0);
  jest.mocked(downloadSound).mockResolvedValueOnce('file:///a.aac');
  fireEvent.press(screen.getByRole('button', { name: 'Voice 5"' }));
  expect(countSpinners()).toBe(1);
  await act(async () => undefined);
  expect(onAction).toHaveBeenCalledWith('m', expect.objectContaining({ url: 'file:///a.aac' }));
});

test.each([
  ['recording', recording],
  [
    'recalled recording',
    { type: 'recalled_message', originalType: 'user_voice', originalPayload: recording },
  ],
])('deleting a %s also deletes its file', async (_, action) => {
  const message = { id: 'm', role: 'user', content: JSON.stringify(action), createdAt: 1 } as const;
  render(
    <MessageContext value={{ message, ...handlers }}>
      <SelfMessage />
    </MessageContext>,
    { wrapper: ThemeProvider },
  );
  await act(async () => mockMenus[0]!.onDelete?.());
  expect(onAction).toHaveBeenCalledTimes(1);
  expect(deleteSoundFile).toHaveBeenCalledWith(recording.url);
});
