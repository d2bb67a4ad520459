import { onlineManager, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { stickerStats, userStickersQuery } from '@/ai/stickers/stickerSources';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { getStickerConfigList } from '@/core/remote-config';
import { ThemeProvider } from '@/ui/theme';
import { StickerPicker } from './StickerPicker';

jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  useNavigation: () => ({ isFocused: () => true, addListener: () => () => undefined }),
}));
jest.mock('@/core/remote-config', () => ({
  ...jest.requireActual('@/core/remote-config'),
  getStickerConfigList: jest.fn(
    () => new Promise((_, reject) => setTimeout(() => reject(new Error('Network Error')), 10)),
  ),
}));

afterEach(() => {
  onlineManager.setOnline(true);
  queryClient.clear();
});

const waitForRequests = () => waitFor(() => expect(queryClient.isFetching()).toBe(0));

test('a new sticker is not lost when the sticker store is fetched again', async () => {
  queryClient.setQueryData(userStickersQuery.queryKey, []);
  queryClient.setQueryData(stickerStats.queryKey, {
    currentCustomEmojis: 0,
    maxCustomEmojis: 9,
    currentOfficialEmojis: 0,
    maxOfficialEmojis: 9,
  });
  onlineManager.setOnline(false);
  render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <StickerPicker onSendSticker={jest.fn()} />
      </ThemeProvider>
    </QueryClientProvider>,
  );
  await waitForRequests();
  const getDescriptionField = () => screen.getByLabelText(i18n.t('描述'));
  fireEvent.press(screen.getByLabelText(i18n.t('添加表情')));
  fireEvent.changeText(getDescriptionField(), 'happy');
  jest.mocked(getStickerConfigList).mockClear();
  act(() => onlineManager.setOnline(true));
  await waitFor(() => expect(getStickerConfigList).toHaveBeenCalled());
  await waitForRequests();
  expect(getDescriptionField().props.value).toBe('happy');
});
