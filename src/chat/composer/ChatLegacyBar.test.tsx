import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { atom } from 'jotai';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { ThemeProvider } from '@/ui/theme';
import { ChatLegacyBar } from './ChatLegacyBar';

jest.mock('@/core/balance', () => ({
  useAssets: () => ({ assets: { asset: { balance: 7 } }, balance: 7 }),
}));

const field = () => screen.getByLabelText(i18n.t('输入消息...'));
const write = (text: string) => fireEvent.changeText(field(), text);
const pressReturn = () => act(async () => void fireEvent(field(), 'submitEditing'));

function open(messageId?: string) {
  const handleSubmit = jest.fn((_content: string) => messageId);
  render(
    <ThemeProvider>
      <ChatLegacyBar draft={atom('')} handleSubmit={handleSubmit} onFocus={jest.fn()} />
    </ThemeProvider>,
  );
  return handleSubmit;
}

test('a text leaves once, however often the return key is pressed', async () => {
  const handleSubmit = open('m1');
  write(' hello ');
  await pressReturn();
  await pressReturn();
  expect(handleSubmit.mock.calls).toEqual([['hello', 7]]);
  expect(field().props.value).toBe('');
  expect(toast.error).not.toHaveBeenCalled();
});

test('a refused text stays, and can be sent again', async () => {
  const handleSubmit = open();
  write('hello');
  await pressReturn();
  await pressReturn();
  expect(field().props.value).toBe('hello');
  expect(handleSubmit).toHaveBeenCalledTimes(2);
});

test.each(['', '   ', 'x'.repeat(20_000)])(
  'a text that cannot be sent stays (%#)',
  async (text) => {
    const handleSubmit = open('m1');
    write(text);
    await pressReturn();
    expect(field().props.value).toBe(text);
    expect(toast.error).toHaveBeenCalled();
    expect(handleSubmit).not.toHaveBeenCalled();
  },
);
