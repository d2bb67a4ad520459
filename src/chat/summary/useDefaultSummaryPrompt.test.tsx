import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { getSummaryPrompt } from '@/core/remote-config';
import { useDefaultSummaryPrompt } from './useDefaultSummaryPrompt';

jest.mock('@/core/remote-config', () => ({ getSummaryPrompt: jest.fn() }));

test('the prompt is in the language of the app, even after a change of language', async () => {
  jest.mocked(getSummaryPrompt).mockImplementation(async () => `Prompt in ${i18n.language}`);
  const { result } = renderHook(useDefaultSummaryPrompt, {
    wrapper: ({ children }) => (
      <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
    ),
  });
  for (const language of ['ja', 'en']) {
    await act(() => i18n.changeLanguage(language));
    await waitFor(() => expect(result.current).toBe(`Prompt in ${language}`));
  }
  queryClient.clear();
});
