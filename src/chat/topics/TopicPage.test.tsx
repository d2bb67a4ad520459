import { QueryClientProvider } from '@tanstack/react-query';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { FlatList } from 'react-native';
import { apiClient } from '@/core/api';
import { queryClient } from '@/core/query';
import { ThemeProvider } from '@/ui/theme';
import { TopicPage } from './TopicPage';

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
  await screen.findByText('What did you dream?');
  // Simulate a timeout, because the query client would repeat the request after other errors.
  get.mockClear().mockRejectedValue({ code: 'ECONNABORTED' });
  fireEvent(screen.UNSAFE_getByType(FlatList), 'refresh');
  await waitFor(() => expect(get).toHaveBeenCalled());
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  screen.getByText('What did you dream?');
  queryClient.clear();
});
