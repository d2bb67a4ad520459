import { act, render, screen } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { ThemeProvider } from '@/ui/theme';
import { TimeMsgTag } from './TimeMsgTag';

it('changes from "today" to "yesterday" at midnight', () => {
  const evening = new Date(2026, 2, 7, 23, 59).getTime();
  jest.useFakeTimers({ now: evening });
  render(<TimeMsgTag time={evening} />, { wrapper: ThemeProvider });
  expect(screen.getByText(i18n.t('今天'))).toBeTruthy();
  act(() => jest.advanceTimersByTime(61_000));
  expect(screen.getByText(i18n.t('昨天'))).toBeTruthy();
});
