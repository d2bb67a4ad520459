import { QueryClientProvider } from '@tanstack/react-query';
import { screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { queryClient, queryKeys } from '@/core/query';
import { mockApi, storeSession } from '@/session/testing';
import { ThemeProvider } from '@/ui/theme';
import { OfficialAnnouncementDetail } from './OfficialAnnouncementDetail';

test('a link to a new announcement opens it, although the cached list lacks it', async () => {
  storeSession('anna');
  mockApi({
    'GET /v1/announcements/all': {
      body: { announcements: [{ id: 'new', title: 'New stickers', detail: '' }] },
    },
  });
  queryClient.setQueryData([queryKeys.officialChat], [], { updatedAt: 1 });
  renderRouter(
    { detail: OfficialAnnouncementDetail },
    {
      initialUrl: '/detail?id=new',
      wrapper: ({ children }) => (
        <ThemeProvider>
          <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
        </ThemeProvider>
      ),
    },
  );
  expect(screen.queryByText('Announcement not found')).toBeNull();
  expect(await screen.findByText('New stickers')).toBeTruthy();
});
