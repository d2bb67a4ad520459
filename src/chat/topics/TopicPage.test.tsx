import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { FlatList } from 'react-native';
import { apiClient } from '@/core/api';
import { queryClient } from '@/core/query';
import { ThemeProvider } from '@/ui/theme';
import { TopicPage } from './TopicPage';

const waitForRequests = () => act(() => new Promise<void>((resolve) => setTimeout(resolve, 60)));

test('the topics stay if a refresh fails', async () => {
  const topic = { id: 1, content: 'What did you dream?', status: 'ACTIVE' };
  const get = jest
    .spyOn(apiClient, 'get')
    .mockResolvedValue({ data: [topic], page: 1, hasMore: false });
  render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <TopicPage />
      </ThemeProvider>
    </QueryClientProvider>,
  );
  await waitForRequests();
  // Simulate a timeout, because the query client would repeat the request after other errors.
  get.mockClear().mockRejectedValue({ code: 'ECONNABORTED' });
  fireEvent(screen.UNSAFE_getByType(FlatList), 'refresh');
  await waitForRequests();
  expect(get).toHaveBeenCalled();
  screen.getByText('What did you dream?');
  queryClient.clear();
});
