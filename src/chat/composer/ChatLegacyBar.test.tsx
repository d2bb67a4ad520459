import { act, fireEvent, render, screen } from '@testing-library/react-native';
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

/** The composer, and how the screen answers the next text. */
function open() {
  const answers: ((isSent: boolean) => void)[] = [];
  const handleSubmit = jest.fn(() => new Promise<boolean>((resolve) => answers.push(resolve)));
  render(
    <ThemeProvider>
      <ChatLegacyBar handleSubmit={handleSubmit} onFocus={jest.fn()} />
    </ThemeProvider>,
  );
  const answer = (isSent: boolean) => act(async () => answers.shift()?.(isSent));
  return { handleSubmit, answer };
}

test('a text leaves once, however often the return key is pressed', async () => {
  const { handleSubmit, answer } = open();
  write(' hello ');
  await pressReturn();
  await pressReturn();
  expect(handleSubmit.mock.calls).toEqual([['hello', 7]]);
  await answer(true);
  expect(field().props.value).toBe('');
  expect(toast.error).not.toHaveBeenCalled();
});

test('a refused text comes back before what was written since, and can be sent again', async () => {
  const { handleSubmit, answer } = open();
  write('first');
  await pressReturn();
  write('second');
  await answer(false);
  expect(field().props.value).toBe('first\nsecond');
  await pressReturn();
  expect(handleSubmit).toHaveBeenLastCalledWith('first\nsecond', 7);
});

test.each(['', '   ', 'x'.repeat(20_000)])(
  'a text that cannot be sent stays (%#)',
  async (text) => {
    const { handleSubmit } = open();
    write(text);
    await pressReturn();
    expect(field().props.value).toBe(text);
    expect(toast.error).toHaveBeenCalled();
    expect(handleSubmit).not.toHaveBeenCalled();
  },
);
