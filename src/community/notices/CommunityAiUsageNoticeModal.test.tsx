import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { ThemeProvider } from '@/ui/theme';
import { CommunityAiUsageNoticeModal } from './CommunityAiUsageNoticeModal';

const close = jest.fn();
const confirm = jest.fn();

const createNotice = (visible: boolean) => (
  <ThemeProvider>
    <CommunityAiUsageNoticeModal visible={visible} onClose={close} onConfirm={confirm} />
  </ThemeProvider>
);

const press = (name: string) =>
  act(() => void fireEvent.press(screen.getAllByText(i18n.t(name))[0]!));
const getCheckbox = () => screen.getByRole('checkbox');

test('requires a checked box to confirm, and keeps the box checked while the costs are shown', () => {
  const { rerender } = render(createNotice(true));
  press('确认并继续');
  expect(confirm).not.toHaveBeenCalled();

  fireEvent.press(getCheckbox());
  press('查看 AI 功能与消耗详情');
  expect(screen.getAllByText(/Pirra$/).map(({ children }) => children[0])).toEqual(
    ['10', 'X', 'X', '5', 'X'].map((amount) => `${amount} Pirra`),
  );
  fireEvent.press(screen.getAllByRole('button', { name: i18n.t('关闭') })[0]!);
  expect(close).not.toHaveBeenCalled();
  expect(getCheckbox()).toBeChecked();
  press('确认并继续');
  expect(confirm).toHaveBeenCalledTimes(1);

  rerender(createNotice(false));
  rerender(createNotice(true));
  expect(getCheckbox()).not.toBeChecked();
});
