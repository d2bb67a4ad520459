import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useIsFocused } from 'expo-router';
import { Text } from 'react-native';
import { queryClient } from '@/core/query';
import {
  atomStore,
  momentsAtom,
  momentsNotificationsAtom,
  SyncStorage,
  tempSelectedFriendsAtom,
} from '@/core/state';
import type { MomentItem, MomentsNotification } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi } from '@/session/testing';
import { deleteMomentWithToast } from './momentActions';
import { MomentActionSheets } from './MomentActionSheets';
import { openCommentField, openMomentOptions, openVisibilitySheet } from './openMomentSheets';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  usePathname: () => '/moments',
  useIsFocused: jest.fn(() => true),
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/ui/theme/ThemeProvider', () => ({
  useThemeContext: () => jest.requireActual('@/ui/theme/useTheme').useTheme(),
}));
const TEXT_CHECK = 'POST /v1/ai/text/check';
const showSuccess = jest.spyOn(toast, 'success');
const showError = jest.spyOn(toast, 'error');

const ownComment = { id: 'by user', userId: 'anna', content: 'Mine', createdAt: 1 };
const roleComment = {
  id: 'by noa',
  userId: 'noa',
  content: 'Hers',
  createdAt: 2,
  replyTo: 'by user',
};
const moment: MomentItem = {
  id: 'm',
  userId: 'noa',
  content: 'Snow',
  createdAt: 0,
  likes: [],
  comments: [ownComment, roleComment],
  visibility: 'public',
};

const Host = () => (
  <>
    <Text onPress={() => openCommentField(moment)}>comment</Text>
    <Text onPress={() => openCommentField(moment, ownComment)}>own comment</Text>
    <Text onPress={() => openCommentField(moment, roleComment)}>other comment</Text>
    <Text onPress={() => openMomentOptions(moment)}>options</Text>
    <Text
      onPress={() =>
        openVisibilitySheet({ ...moment, selectedFriends: [{ id: 'noa', name: 'Noa' }] })
      }
    >
      visibility
    </Text>
    <MomentActionSheets onDeleteMoment={deleteMomentWithToast} />
  </>
);

const renderHost = () =>
  render(
    <QueryClientProvider client={queryClient}>
      <Host />
    </QueryClientProvider>,
  );
const getMoment = () => atomStore.get(momentsAtom)[0];
const press = (text: string) => fireEvent.press(screen.getByText(text));
const send = () => fireEvent.press(screen.getByLabelText('Send'));

beforeEach(() => {
  jest.clearAllMocks();
  SyncStorage.setItem('user_id', 'anna');
  atomStore.set(momentsAtom, [moment]);
});
afterEach(() => queryClient.clear());

describe('a comment', () => {
  test('is posted once, even if the button is pressed twice', async () => {
    mockApi({ [TEXT_CHECK]: { body: { isApproved: true } } });
    renderHost();
    press('other comment');
    fireEvent.changeText(screen.getByDisplayValue(''), '  So true ');
    send();
    send();
    await waitFor(() =>
      expect(showSuccess).toHaveBeenCalledWith('Reply posted', { duration: 1000 }),
    );
    expect(getMoment()!.comments.slice(2)).toEqual([
      expect.objectContaining({ userId: 'anna', content: 'So true', replyTo: 'by noa' }),
    ]);
    expect(screen.queryByLabelText('Send')).toBeNull();
  });

  test.each([
    ['is refused', { body: { isApproved: false } }],
    ['cannot be sent', { status: 503 }],
  ])(
    'that %s after its text field was closed shows the reason on the screen',
    async (_, response) => {
      mockApi({ [TEXT_CHECK]: response });
      renderHost();
      press('comment');
      fireEvent.changeText(screen.getByDisplayValue(''), 'Rude');
      send();
      fireEvent.press(screen.getByLabelText('Close'));
      await waitFor(() => expect(showError).toHaveBeenCalledTimes(1));
      expect(showError.mock.calls[0]![1]).not.toHaveProperty('providerKey');
    },
  );

  test('that is refused stays in the text field', async () => {
    mockApi({ [TEXT_CHECK]: { body: { isApproved: false } } });
    renderHost();
    press('comment');
    fireEvent.changeText(screen.getByDisplayValue(''), 'Rude');
    send();
    await waitFor(() => expect(showError).toHaveBeenCalledTimes(1));
    expect(screen.getByDisplayValue('Rude')).toBeTruthy();
    expect(getMoment()!.comments).toHaveLength(2);
  });

  test('that is posted after its text field was closed does not close the next one', async () => {
    let approve = (): void => undefined;
    const approval = new Promise<void>((resolve) => {
      approve = resolve;
    });
    mockApi({ [TEXT_CHECK]: () => approval.then(() => ({ body: { isApproved: true } })) });
    renderHost();
    press('comment');
    fireEvent.changeText(screen.getByDisplayValue(''), 'First');
    send();
    fireEvent.press(screen.getByLabelText('Close'));
    press('other comment');
    fireEvent.changeText(screen.getByDisplayValue(''), 'Second');
    approve();
    await waitFor(() => expect(showSuccess).toHaveBeenCalledTimes(1));
    expect(screen.getByDisplayValue('Second')).toBeTruthy();
  });

  test('on a moment that was deleted in the meantime shows no success', async () => {
    mockApi({
      [TEXT_CHECK]: () => {
        atomStore.set(momentsAtom, []);
        return { body: { isApproved: true } };
      },
    });
    renderHost();
    press('comment');
    fireEvent.changeText(screen.getByDisplayValue(''), 'Late');
    await act(async () => send());
    expect(screen.queryByLabelText('Send')).toBeNull();
    expect(showSuccess).not.toHaveBeenCalled();
  });

  test('of the user can be deleted with its notifications, but without its replies', () => {
    const notices = ['by user', 'by noa'].map((commentId) => ({ commentId }));
    atomStore.set(momentsNotificationsAtom, notices as MomentsNotification[]);
    renderHost();
    press('own comment');
    press('Delete comment');
    expect(getMoment()!.comments).toEqual([roleComment]);
    expect(atomStore.get(momentsNotificationsAtom)).toEqual([{ commentId: 'by noa' }]);
    expect(screen.queryByText('Delete comment')).toBeNull();
  });
});

test('leaving a screen closes its options, but keeps the choice of the audience', async () => {
  const { rerender } = renderHost();
  const setFocused = (isFocused: boolean) => {
    jest.mocked(useIsFocused).mockReturnValue(isFocused);
    rerender(
      <QueryClientProvider client={queryClient}>
        <Host />
      </QueryClientProvider>,
    );
  };
  press('options');
  expect(screen.getByText('Delete moment')).toBeTruthy();
  setFocused(false);
  setFocused(true);
  expect(screen.queryByText('Delete moment')).toBeNull();

  press('visibility');
  await screen.findByText('Selected (1 people)');
  // Press "Public", and then choose two friends on another screen, which hides the sheet.
  // Afterwards, the friends must be selected, not "Public".
  press('Public');
  setFocused(false);
  expect(screen.queryByText('Selected (1 people)')).toBeNull();
  act(() =>
    atomStore.set(
      tempSelectedFriendsAtom,
      ['noa', 'kit'].map((id) => ({ id, name: id })),
    ),
  );
  setFocused(true);
  expect(screen.getByText('Selected (2 people)')).toBeTruthy();
  press('OK');
  expect(getMoment()).toMatchObject({
    visibility: 'selected',
    selectedFriends: [{ id: 'noa' }, { id: 'kit' }],
  });
  expect(atomStore.get(tempSelectedFriendsAtom)).toEqual([]);
});
