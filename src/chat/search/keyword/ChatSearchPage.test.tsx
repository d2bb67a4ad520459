import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { queryClient } from '@/core/query';
import { setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { openChat } from '@/roles/openChat';
import { createTestDatabase } from '@/store/db/testing';
import { MessageRepository } from '@/store/messages';
import { ThemeProvider } from '@/ui/theme';
import { ChatSearchPage } from './ChatSearchPage';

jest.mock('@/roles/openChat', () => ({ openChat: jest.fn() }));
jest.mock('@/platform/audio/startRecording', () => ({}));
jest.mock('@/platform/audio/device', () => ({ setAudioMode: async () => undefined }));
jest.mock('@/platform/audio/createAudioPlayer', () => ({ createAudioPlayer: jest.fn() }));
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/setting/sign-in',
  useLocalSearchParams: () => ({ id: 'noa' }),
  useFocusEffect: (effect: () => () => void) =>
    jest.requireActual('react').useEffect(effect, [effect]),
}));

let time = 0;
const createMessage = (
  content: string | object,
  role: LocalMessage['role'] = 'assistant',
): LocalMessage => ({
  id: `m${(time += 1)}`,
  role,
  content: typeof content === 'string' ? content : JSON.stringify(content),
  createdAt: time,
});

const wait = (ms = 60) => act(() => new Promise<void>((resolve) => setTimeout(resolve, ms)));

async function search(words: string): Promise<void> {
  const field = screen.getByLabelText(/local chat history/);
  fireEvent.changeText(field, words);
  fireEvent(field, 'submitEditing');
  await wait();
}

let shown: AnalyticsProperties['content_info'][];

beforeEach(async () => {
  await createTestDatabase();
  setContacts(() => [{ id: 'noa', name: 'Noa' }]);
  shown = [];
  jest.spyOn(sensorTrack, 'view').mockImplementation((event, properties) => {
    if (event === 'chat_search_result_show') shown.push(properties?.content_info);
  });
  render(
    <QueryClientProvider client={queryClient}>
      <ThemeProvider>
        <ChatSearchPage />
      </ThemeProvider>
    </QueryClientProvider>,
  );
});

afterAll(() => queryClient.clear());

test('finds texts, and opens the chat at the last pressed result', async () => {
  const first = createMessage('My fern sleeps', 'user');
  const second = createMessage({ type: 'text', content: 'Ferns do not sleep' });
  await MessageRepository.insertBatch('noa', [first, second, createMessage('A cactus', 'user')]);

  await search('   ');
  screen.getByText('Date');
  await search('fern');
  expect(screen.queryByText('Date')).toBeNull();
  fireEvent.press(screen.getByText(/My fern sleeps/));
  fireEvent.press(screen.getByText(/Ferns do not sleep/));
  await wait(700);
  expect(openChat).toHaveBeenCalledTimes(1);
  expect(openChat).toHaveBeenCalledWith('noa', { messageId: second.id });

  await search('nobody said this');
  screen.getByText('No relevant results found');
  expect(shown).toEqual([
    { type: 'success', content: '2' },
    { type: 'empty', content: '0' },
  ]);
});

test('loads further pages until there is a result to show', async () => {
  // These messages contain the query only in `name`, which the rows do not show, so they are not
  // results.
  const hidden = Array.from({ length: 35 }, () =>
    createMessage({ type: 'transfer', id: 't', amount: 1, note: 'Tea', name: 'fern' }),
  );
  await MessageRepository.insertBatch('noa', [createMessage('An old fern', 'user'), ...hidden]);
  await search('fern');
  screen.getByText(/An old fern/);
  expect(shown).toEqual([{ type: 'success', content: '30+' }]);
});
