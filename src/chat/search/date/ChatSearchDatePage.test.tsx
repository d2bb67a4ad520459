import { act, render, screen } from '@testing-library/react-native';
import { setContacts } from '@/core/state';
import { MessageRepository } from '@/store/messages';
import { ThemeProvider } from '@/ui/theme';
import { ChatSearchDatePage } from './ChatSearchDatePage';

jest.mock('@/roles/openChat', () => ({ openChat: jest.fn() }));
jest.mock('expo-router', () => ({
  ...jest.requireActual('expo-router'),
  usePathname: () => '/chat/search/date',
  useLocalSearchParams: () => ({ id: 'noa' }),
  useNavigation: () => ({ addListener: () => () => undefined }),
  useFocusEffect: (effect: () => () => void) =>
    jest.requireActual('react').useEffect(() => {
      mockEffects.add(effect);
      return effect();
    }, [effect]),
}));
const mockEffects = new Set<() => void>();

test('the days of a chat stay in the calendar if they cannot be read again', async () => {
  expectLogs('loadDateTargets: Error: locked');
  setContacts(() => [{ id: 'noa', name: 'Noa' }]);
  const now = new Date();
  const dateKey = `${now.getFullYear()}-${String(now.getMonth() + 1).padStart(2, '0')}-01`;
  const day = { dateKey, messageId: 'm', timestamp: now.getTime() };
  const read = jest.spyOn(MessageRepository, 'getChatDateTargets').mockResolvedValueOnce([day]);
  render(<ChatSearchDatePage />, { wrapper: ThemeProvider });
  await act(async () => undefined);
  expect(screen.getAllByRole('button', { name: /1, \d{4}$/ })).toHaveLength(1);

  read.mockRejectedValueOnce(new Error('locked'));
  await act(async () => mockEffects.forEach((visit) => visit()));
  expect(read).toHaveBeenCalledTimes(2);
  expect(screen.getAllByRole('button', { name: /1, \d{4}$/ })).toHaveLength(1);
});
