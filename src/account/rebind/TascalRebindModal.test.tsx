import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { apiClient } from '@/core/api';
import { prepareTascalRebindMigration } from './rebindState';
import { TascalRebindModal } from './TascalRebindModal';

const mockLogout = jest.fn(async () => undefined);
jest.mock('expo-router', () => ({ usePathname: () => '/' }));
jest.mock('../auth/useAuth', () => ({ useAuth: () => ({ logout: mockLogout }) }));
jest.mock('./rebindState', () => ({ prepareTascalRebindMigration: jest.fn() }));
let mockProfile: object = { id: 'anna', createdAt: 1 };
jest.mock('@/core/profile', () => ({
  ...jest.requireActual<object>('@/core/profile'),
  useProfile: () => ({ profile: mockProfile }),
}));

const prepareAnswers = (sourceUserId?: string) =>
  jest
    .mocked(prepareTascalRebindMigration)
    .mockClear()
    .mockResolvedValue(sourceUserId ? { status: 'pending', code: 'c', sourceUserId } : null);

test.each([
  ['whose account is ready', 'token', 'anna', 1],
  ['whose account need not be joined', 'token', undefined, 0],
  ['who is signed out', '', 'anna', 0],
])('decides whether to prompt a user %s', async (_, token, sourceUserId, prompts) => {
  jest.spyOn(apiClient, 'getToken').mockReturnValue(token);
  prepareAnswers(sourceUserId);
  render(<TascalRebindModal />);
  await act(async () => undefined);
  expect(screen.queryAllByText('Sign in again')).toHaveLength(prompts);
  expect(prepareTascalRebindMigration).toHaveBeenCalledTimes(token ? 1 : 0);
});

test('the button signs out', async () => {
  jest.spyOn(apiClient, 'getToken').mockReturnValue('token');
  prepareAnswers('anna');
  render(<TascalRebindModal />);
  await act(async () => undefined);
  await act(async () => void fireEvent.press(screen.getByText('Sign in again')));
  expect(mockLogout).toHaveBeenCalledTimes(1);
  expect(screen.queryByText('Sign in again')).toBeNull();
});

test('the prompt appears again if the sign-out fails', async () => {
  expectLogs('Failed to sign out');
  jest.spyOn(apiClient, 'getToken').mockReturnValue('token');
  prepareAnswers('anna');
  render(<TascalRebindModal />);
  await act(async () => undefined);
  mockLogout.mockRejectedValueOnce(new Error('The storage has failed'));
  await act(async () => void fireEvent.press(screen.getByText('Sign in again')));
  screen.getByText('Sign in again');
});

test('the prompt appears even if the profile changes during the preparation', async () => {
  jest.spyOn(apiClient, 'getToken').mockReturnValue('token');
  prepareAnswers('anna');
  render(<TascalRebindModal />);
  mockProfile = { id: 'anna', createdAt: 2 };
  screen.rerender(<TascalRebindModal />);
  await act(async () => undefined);
  screen.getByText('Sign in again');
});
