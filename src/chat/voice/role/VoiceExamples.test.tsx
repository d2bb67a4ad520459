import { notifyManager, QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { getVoiceList, type VoiceList } from '@/core/remote-config';
import { ThemeProvider } from '@/ui/theme';
import { VoiceExamples } from './VoiceExamples';

jest.mock('./VoiceCard', () => ({ VoiceCard: () => null }));
jest.mock('@/core/remote-config', () => ({
  ...jest.requireActual('@/core/remote-config'),
  getVoiceList: jest.fn(),
}));
notifyManager.setScheduler((notify) => notify());

const voices = { male: [{ id: 'm1' }], female: [{ id: 'f1' }, { id: 'f2' }] } as VoiceList;

const renderWithSavedVoice = (savedVoiceId?: string) => (
  <QueryClientProvider client={queryClient}>
    <ThemeProvider>
      <VoiceExamples defaultVoiceId={savedVoiceId} onChange={jest.fn()} />
    </ThemeProvider>
  </QueryClientProvider>
);
afterEach(() => queryClient.clear());

const getTab = (name: string) => screen.getByRole('radio', { name: i18n.t(name) });
/** Presses a tab. The times of two presses must differ, because buttons ignore double presses. */
const pressTab = (name: string, timestamp: number) =>
  fireEvent.press(getTab(name), { nativeEvent: { timestamp } });

test('the tab of the saved voice is selected when the list or the saved voice changes', async () => {
  jest.mocked(getVoiceList).mockResolvedValue(voices);
  const { rerender } = render(renderWithSavedVoice('f1'));
  pressTab('男声', 1000);
  await waitFor(() => expect(getTab('女声')).toBeChecked());

  pressTab('男声', 2000);
  rerender(renderWithSavedVoice('f1'));
  expect(getTab('男声')).toBeChecked();
  rerender(renderWithSavedVoice('f2'));
  expect(getTab('女声')).toBeChecked();
});
