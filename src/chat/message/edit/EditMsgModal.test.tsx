import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import { EditMsgModal } from './EditMsgModal';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/core/moderation', () => ({ checkText: jest.fn() }));
const check = jest.mocked(checkText);

const onSave = jest.fn();
const onClose = jest.fn();
const renderModal = (visible: boolean) => (
  <ThemeProvider>
    <EditMsgModal visible={visible} content="old words" onSave={onSave} onClose={onClose} />
  </ThemeProvider>
);
const getText = () => screen.getByDisplayValue(/./).props.value;
const typeText = (words: string) => fireEvent.changeText(screen.getByDisplayValue(/./), words);
const save = () => act(async () => fireEvent.press(screen.getByText(i18n.t('保存'))));

beforeEach(() => jest.clearAllMocks());

test.each([
  [
    'rejected by moderation',
    async () => ({ isApproved: false, hint: [] }),
    '消息包含敏感词，请修改后重试',
  ],
  ['not checked', () => Promise.reject(new Error('offline')), '保存失败'],
])('the sheet stays open with a text that was %s', async (_, answer, reason) => {
  check.mockImplementation(answer);
  render(renderModal(true));
  typeText('new words');
  await save();
  expect(onSave).not.toHaveBeenCalled();
  expect(onClose).not.toHaveBeenCalled();
  expect(getText()).toBe('new words');
  expect(jest.mocked(toast.error).mock.calls.map(([text]) => text)).toEqual([i18n.t(reason)]);
});

test('an approved text is trimmed and saved', async () => {
  check.mockResolvedValue({ isApproved: true, hint: [] });
  render(renderModal(true));
  typeText(' new words \n');
  await save();
  expect(onSave).toHaveBeenCalledWith('new words');
  expect(onClose).toHaveBeenCalled();
});

test('closing the sheet discards the edit', async () => {
  let approve: (answer: { isApproved: boolean; hint: string[] }) => void = () => undefined;
  check.mockReturnValue(new Promise((resolve) => (approve = resolve)));
  const { rerender } = render(renderModal(true));
  typeText('half a thought');
  await save();
  typeText('typed too late');
  expect(getText()).toBe('half a thought');
  rerender(renderModal(false));
  await act(async () => approve({ isApproved: true, hint: [] }));
  expect(onSave).not.toHaveBeenCalled();
  rerender(renderModal(true));
  expect(getText()).toBe('old words');
});
