import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { TextInput } from 'react-native';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { pickImg } from '@/core/moderation';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { BottomSheetWrapper } from '@/ui/kit';
import { CreatorHomeEditScreen } from './CreatorHomeEditScreen';

jest.mock('expo-router', () => ({
  router: {},
  useIsFocused: () => true,
  useNavigation: () => ({ isFocused: () => true }),
  usePathname: () => '/more/creator-home-edit',
}));
jest.mock('@/core/moderation/pickImg', () => ({
  ...jest.requireActual('@/core/moderation/pickImg'),
  pickImg: jest.fn(),
}));
const pick = jest.mocked(pickImg);

const TEXT_CHECK = 'POST /v1/ai/text/check';
const PROFILE_UPDATE = 'POST /v1/creator/me/update';

function renderScreen(responses: object = {}) {
  const saved: unknown[] = [];
  const calls = mockApi({
    'GET /v1/user/profile': { body: { uid: 'anna', nickname: 'Anna' } },
    'GET /v1/creator/me': { body: { status: 'ACTIVE', creatorInfo: { bio: 'I write' } } },
    [TEXT_CHECK]: { body: { isApproved: true } },
    [PROFILE_UPDATE]: (body: unknown) => {
      saved.push(JSON.parse(String(body)));
      return {};
    },
    ...responses,
  });
  render(
    <QueryClientProvider client={queryClient}>
      <CreatorHomeEditScreen />
    </QueryClientProvider>,
  );
  return { calls, saved };
}
async function open(responses?: object) {
  const requests = renderScreen(responses);
  await screen.findByText('I write');
  return requests;
}
const write = (row: string, text: string) => {
  fireEvent.press(screen.getByText(row));
  fireEvent.changeText(screen.UNSAFE_getByType(TextInput), text);
};
const save = () => fireEvent.press(screen.getByText('Save'));

beforeEach(() => {
  queryClient.clear();
  jest.clearAllMocks();
  storeSession('anna');
});
afterAll(() => queryClient.clear());

it('saves an empty bio without moderation', async () => {
  const { calls, saved } = await open();
  write('About the creator', ' ');
  save();
  await waitFor(() => expect(!!screen.queryByText('Save')).toBe(false));
  expect(saved).toEqual([{ bio: '' }]);
  expect(calls).not.toContain(TEXT_CHECK);
});

it('opens a text for editing only after it was loaded', async () => {
  let respond = () => {};
  const responseSent = new Promise<void>((resolve) => (respond = resolve));
  const opening = open({
    'GET /v1/creator/me': async () => {
      await responseSent;
      return { body: { status: 'ACTIVE', creatorInfo: { bio: 'I write' } } };
    },
  });
  fireEvent.press(screen.getByText('About the creator'));
  expect(!!screen.queryByText('Save')).toBe(false);
  respond();
  await opening;
  expect(screen.getByDisplayValue('I write')).toBeTruthy();
});

it('shows no error if the screen has closed before the profile could not be loaded', async () => {
  let respond = () => {};
  const responseSent = new Promise<void>((resolve) => (respond = resolve));
  renderScreen({
    'GET /v1/creator/me': async () => {
      await responseSent;
      return { status: 404 };
    },
  });
  fireEvent.press(screen.getByText('About the creator'));
  screen.unmount();
  await act(async () => respond());
  await waitFor(() => expect(queryClient.isFetching()).toBe(0));
  expect(toast.error).not.toHaveBeenCalled();
});

it.each([
  [
    'is refused',
    { [TEXT_CHECK]: { body: { isApproved: false } } },
    'Please choose another nickname',
  ],
  ['cannot be checked', { [TEXT_CHECK]: { status: 500 } }, 'Update failed, please try again'],
  ['cannot be saved', { [PROFILE_UPDATE]: { status: 500 } }, 'Update failed, please try again'],
])('keeps the entered name if it %s', async (_, responses, reason) => {
  await open(responses);
  // There is space for only 1 more character, but the emoji has a length of 2. So the field leaves
  // out the whole emoji.
  write('Creator name', '12345678901234😀');
  save();
  await waitFor(() => expect(jest.mocked(toast.error).mock.lastCall?.[0]).toBe(reason));
  expect(screen.getByDisplayValue('12345678901234')).toBeTruthy();
});

it('discards the text if the user closes the sheet during the check', async () => {
  let approve = () => {};
  const isApproved = new Promise<void>((resolve) => (approve = resolve));
  const { calls } = await open({
    [TEXT_CHECK]: async () => {
      await isApproved;
      return { body: { isApproved: true } };
    },
  });
  write('Creator name', 'Bea');
  save();
  await waitFor(() => expect(calls).toContain(TEXT_CHECK));
  // Text that is typed now would be lost when the sheet closes.
  expect(screen.UNSAFE_getByType(TextInput).props.editable).toBe(false);
  act(() => screen.UNSAFE_getByType(BottomSheetWrapper).props.onClose());
  await act(async () => approve());
  await act(async () => void (await new Promise((resolve) => setTimeout(resolve, 20))));
  expect(calls).not.toContain(PROFILE_UPDATE);
});

it('does not save an empty or unchanged name', async () => {
  const { calls } = await open();
  write('Creator name', '  ');
  save();
  fireEvent.changeText(screen.UNSAFE_getByType(TextInput), ' Anna ');
  save();
  expect(calls).not.toContain(TEXT_CHECK);
});

it('does not save an avatar after a sign-out, and shows an error if saving fails', async () => {
  expectLogs('Failed to pick, upload or save an image');
  const { calls } = await open({ [PROFILE_UPDATE]: { status: 500 } });
  const choose = () => fireEvent.press(screen.getByRole('button', { name: 'Change avatar' }));
  pick.mockImplementationOnce(async () => {
    abortAllRunningTasksOfSession();
    return 'https://x/a.jpg';
  });
  await act(async () => choose());
  expect(calls).not.toContain(PROFILE_UPDATE);

  pick.mockResolvedValue('https://x/a.jpg');
  await waitFor(() => {
    choose();
    expect(toast.error).toHaveBeenCalledWith(expect.any(String), { id: 'checkImage' });
  });
});
