/*
 * Tests the role editor inside a real router stack, with a mocked API and a test database. Each
 * test prepares the contacts and the responses, opens the editor by its address and acts through
 * labels and buttons. The results are read from the current path, the stored contacts and groups,
 * the toasts and the alert about unsaved changes. The query client, the stores and the mocks are
 * shared, so they are reset before each test.
 */
import { onlineManager, QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, waitFor } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter, screen } from 'expo-router/testing-library';
import { Alert, BackHandler, Text } from 'react-native';
import { queryClient } from '@/core/query';
import { atomStore, getContacts, getGroups, groupsAtom, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { createTestDatabase } from '@/store/db/testing';
import { RoleBackground } from '../backgrounds/RoleBackground';
import { RoleEditor } from './RoleEditor';

// The router's testing library mocks `react-native-reanimated` without `useReducedMotion`, so add
// this hook.
Object.assign(jest.requireMock('react-native-reanimated'), { useReducedMotion: () => true });

// From the chat module, load only the hook that the role editor needs.
jest.mock('@/chat', () => jest.requireActual('@/chat/group/avatar/useGroupAvatarRefresh'));

/**
 * No button of the alert is ever pressed, so an editor that asks about unsaved changes stays open.
 * The tests therefore check the path together with the number of alerts.
 */
const alert = jest.spyOn(Alert, 'alert').mockImplementation();

const approved = { body: { isApproved: true, hint: [] } };
/**
 * The defaults for a user who is not a creator. Tests spread them first, so that their own entries
 * replace those with the same key.
 */
const responses = {
  'GET /v1/user/profile': { body: { uid: 'u', nickname: 'Robin' } },
  'GET /v1/creator/me': { body: { status: 'NONE' } },
  'POST /v1/ai/text/check': approved,
  'POST /v1/ai/content/review': approved,
};

const Editor = () => (
  <QueryClientProvider client={queryClient}>
    <RoleEditor />
  </QueryClientProvider>
);

/**
 * Starts at the list and pushes the editor on top of it, so the path is `/` again once the editor
 * has closed.
 */
function open(address: string) {
  const rendered = renderRouter({
    _layout: () => <Stack />,
    index: () => <Text>list</Text>,
    'chat/roleEditor': Editor,
    'chat/roleBackground': RoleBackground,
    'chat/index': () => <Text>chat</Text>,
  });
  act(() => router.push(address as '/'));
  return rendered;
}

const press = (name: string) =>
  act(async () => {
    fireEvent.press(screen.getByRole('button', { name }));
    // Wait, because buttons ignore a second press within half a second.
    jest.advanceTimersByTime(600);
  });

// `clearAllMocks` forgets the calls but keeps the implementations, so `Alert.alert` remains
// silent.
beforeEach(async () => {
  jest.clearAllMocks();
  queryClient.clear();
  await createTestDatabase();
  storeSession('u');
  setContacts(() => []);
});

test('several presses on Save create one role and open its chat', async () => {
  const requests = mockApi({ ...responses, 'POST /v1/bot/': { body: { id: 'b' } } });
  const { getPathname } = open('/chat/roleEditor');
  const name = await screen.findByLabelText('Nickname');
  expect(screen.getByLabelText('Creator')).toHaveProp('value', 'Robin');

  await press('Save');
  // The name is still empty, so this first press must not create a role. The count of requests
  // below includes it.
  expect(toast.error).toHaveBeenCalledWith(expect.any(String), { id: 'role-name-empty' });
  fireEvent.changeText(name, 'Noa');
  fireEvent.press(screen.getByRole('radio', { name: 'Female' }));
  // The 600 ms between the presses outlast the button's own delay, so the second press does reach
  // the editor, which must ignore it while it saves.
  await act(async () => {
    const save = screen.getByRole('button', { name: 'Save' });
    fireEvent.press(save);
    jest.advanceTimersByTime(600);
    fireEvent.press(save);
  });
  await waitFor(() => expect(getPathname()).toBe('/chat'));
  expect(requests.filter((call) => call === 'POST /v1/bot/')).toHaveLength(1);
  expect(getContacts()).toMatchObject([{ name: 'Noa', serverId: 'b', creatorName: 'Robin' }]);
  expect(alert).not.toHaveBeenCalled();
});

test.each([
  ['the names of the user cannot be fetched', true],
  ['there is no network', false],
])('the form opens although %s', async (_, isOnline) => {
  // Offline, React Query by default pauses its requests instead of failing them, so the form must
  // not wait for their result. The first row covers requests that do fail.
  onlineManager.setOnline(isOnline);
  mockApi({ 'GET /v1/user/profile': { status: 503 }, 'GET /v1/creator/me': { status: 503 } });
  open('/chat/roleEditor');
  expect(await screen.findByLabelText('Creator')).toHaveProp('value', '');
  // The online state is global, so restore it for the tests that follow.
  onlineManager.setOnline(true);
});

const storedRole: Contact = {
  id: 'r',
  name: 'Noa',
  gender: 'female',
  creatorName: 'Robin',
  backgrounds: ['a', 'b'],
};

// The second row removes `backgrounds`, so the editor must fall back to the single `background` of
// the chat.
test.each([
  ['backgrounds of its own', {}, ['a', 'b']],
  ['the background of its chat', { backgrounds: undefined, background: 'chat' }, ['chat']],
])('the user can edit the images of a role with %s', async (_, backgroundFields, images) => {
  mockApi(responses);
  setContacts(() => [{ ...storedRole, ...backgroundFields }]);
  const { getPathname } = open('/chat/roleEditor?id=r');
  // The remaining images are renumbered after each deletion, so the first of two is `Delete 1/2`
  // and the last one is `Delete 1/1`.
  const deleteImages = async () => {
    await press('Background images');
    for (let count = images.length; count > 0; count -= 1) await press(`Delete 1/${count}`);
  };

  // Merely visiting the images screen must not count as a change, so two presses on Back reach the
  // list without an alert.
  await press('Background images');
  expect(screen.getAllByRole('button', { name: /^Delete/ })).toHaveLength(images.length);
  await press('Back');
  await press('Back');
  expect(getPathname()).toBe('/');

  // Leaving the images screen and the role editor at the same time discards the changes.
  act(() => router.push('/chat/roleEditor?id=r'));
  await deleteImages();
  act(() => router.dismissAll());
  act(() => router.push('/chat/roleEditor?id=r'));
  // One press is enough to leave, which shows that the reopened editor has no unsaved changes.
  await press('Back');
  expect(getPathname()).toBe('/');
  expect(alert).not.toHaveBeenCalled();

  act(() => router.push('/chat/roleEditor?id=r'));
  // This time Back leaves the images screen first, which hands the deletion to the editor. The
  // second Back must therefore ask.
  await deleteImages();
  await press('Back');
  await press('Back');
  expect(getPathname()).toBe('/chat/roleEditor');
  expect(alert).toHaveBeenCalledTimes(1);
});

test("Android's back button also asks about unsaved changes", async () => {
  // Spy before the editor opens, so that its listener is recorded too.
  const addListener = jest.spyOn(BackHandler, 'addEventListener');
  mockApi(responses);
  setContacts(() => [storedRole]);
  const { getPathname } = open('/chat/roleEditor?id=r');
  fireEvent.changeText(await screen.findByLabelText('Nickname'), 'Nora');
  // Like Android, call the listeners in reverse order until one of them returns true.
  const event = {} as Parameters<Parameters<typeof BackHandler.addEventListener>[1]>[0];
  // `some` stops at the first listener that returns true. `void` keeps its result from being
  // returned to `act`.
  act(() => void addListener.mock.calls.toReversed().some(([, listener]) => listener(event)));
  expect(getPathname()).toBe('/chat/roleEditor');
  expect(alert).toHaveBeenCalledTimes(1);
});

// An active creator starts in `professional` mode, the one with the Appearance field. The switch
// is named after the other mode, so `Personal` leaves this mode and `Creator` returns to it.
test('switching the mode and back counts as no change', async () => {
  const creator = { status: 'ACTIVE', creatorInfo: { name: 'Paper Moon' } };
  mockApi({ ...responses, 'GET /v1/creator/me': { body: creator } });
  const { getPathname } = open('/chat/roleEditor');
  expect(await screen.findByLabelText('Creator')).toHaveProp('value', 'Paper Moon');
  await press('Personal');
  expect(screen.queryByLabelText('Appearance')).toBeNull();
  await press('Creator');
  expect(screen.getByLabelText('Appearance')).toBeVisible();
  await press('Back');
  expect(getPathname()).toBe('/');
  expect(alert).not.toHaveBeenCalled();
});

// Exactly one toast is expected, so closing must not report the same reason twice. The `id` tells
// the two reasons apart.
test.each([
  ['deleted', { sourceDeleted: true }, 'role-deleted'],
  ['in review', { reviewStatus: 'UPDATE_REVIEW_PENDING' }, 'role-edit-blocked'],
] as const)('the editor closes at once if the role is %s', async (_, state, id) => {
  mockApi(responses);
  setContacts(() => [{ ...storedRole, ...state }]);
  const { getPathname } = open('/chat/roleEditor?id=r');
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(toast).toHaveBeenCalledTimes(1);
  expect(toast).toHaveBeenCalledWith(expect.any(String), { id });
});

test('if the role is deleted while another screen covers the editor, the editor closes when the user returns', async () => {
  mockApi(responses);
  setContacts(() => [storedRole]);
  const { getPathname } = open('/chat/roleEditor?id=r');
  act(() => router.push('/chat'));
  // The chat is on top now. Closing the editor at this moment must not take the user away from the
  // chat, so the path is checked before going back.
  act(() => setContacts(() => [{ ...storedRole, sourceDeleted: true }]));
  expect(getPathname()).toBe('/chat');
  act(() => router.back());
  await waitFor(() => expect(getPathname()).toBe('/'));
});

test('the text field does not cut off a persona that is too long', async () => {
  mockApi(responses);
  setContacts(() => [{ ...storedRole, aiPersona: 'x'.repeat(20_001) }]);
  open('/chat/roleEditor?id=r');
  const persona = screen.getByLabelText('Character Settings');
  // The field must have no `maxLength`, because Android would immediately cut a stored text that is
  // too long.
  expect(persona.props.maxLength).toBeUndefined();
  // Typing one more character makes 20,002. After the blur, the field must hold the stored 20,001
  // again, so the addition is dropped but the old text is not shortened.
  fireEvent.changeText(persona, `${'x'.repeat(20_001)}!`);
  fireEvent(persona, 'blur');
  expect(persona).toHaveProp('value', 'x'.repeat(20_001));
});

test('a new name is updated in the groups of the role, and their avatars stay', async () => {
  // The server must review the edited role, so its response forbids further edits. The editor must
  // still finish saving.
  mockApi({ ...responses, 'PUT /v1/bot/b': { body: { id: 'b', canEdit: false } } });
  const group = { id: 'g', cid: 'c', name: '', avatar: 'http://g', createdAt: 1, updatedAt: 1 };
  // The group keeps its own copy of the member's name, so saving the contact alone would leave
  // `Noa` there.
  atomStore.set(groupsAtom, [{ ...group, members: [{ roleId: 'r', name: 'Noa' }] }]);
  setContacts(() => [{ ...storedRole, serverId: 'b', aiPersona: 'A sailor' }]);
  const { getPathname } = open('/chat/roleEditor?id=r');
  fireEvent.changeText(await screen.findByLabelText('Nickname'), 'Nora');
  await press('Save');
  await waitFor(() => expect(getPathname()).toBe('/'));
  expect(getGroups()).toMatchObject([{ avatar: 'http://g', members: [{ name: 'Nora' }] }]);
  // Saving must end without a message such as `role-edit-blocked`, even though the response
  // contains `canEdit: false`.
  expect(toast).not.toHaveBeenCalled();
});
