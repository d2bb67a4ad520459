import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { saveToLocalFile } from '@/core/media/localFiles';
import { queryClient } from '@/core/query';
import {
  atomStore,
  communityDraftsAtom,
  contactsAtom,
  setActiveCommunityRoleId,
} from '@/core/state';
import { showAlert } from '@/platform/alert';
import { files } from '@/platform/files';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import {
  CommunityTestWrapper,
  mockCommunityServer,
  resetTestApp,
  waitForResponses,
} from '../data/testing';
import { CommunityCreateScreen } from './CommunityCreateScreen';
import { PostComposer } from './PostComposer';

const mockBack = jest.fn();
jest.mock('expo-router', () => ({
  router: { canGoBack: () => true, back: () => mockBack() },
  useFocusEffect: () => undefined,
  useNavigation: () => ({ isFocused: () => true }),
}));
jest.mock('@/core/profile', () => ({
  useProfile: () => ({ profile: { id: 'u1', name: 'Robin' } }),
}));
jest.mock('@/core/media/localFiles', () => ({
  resolveImageUri: (name?: string) => name && `documents/${name}`,
  saveToLocalFile: jest.fn(),
}));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));
jest.mock('@/platform/files', () => ({ files: { delete: jest.fn() } }));
jest.mock('@/platform/images', () => ({
  pickImages: jest.fn(),
  getSizeInPixels: async () => ({ width: 4, height: 3 }),
}));

beforeEach(() => {
  jest.clearAllMocks();
  resetTestApp();
  mockCommunityServer();
  jest.mocked(files.delete).mockResolvedValue();
  jest.mocked(saveToLocalFile).mockResolvedValue('kept.jpg');
});
afterEach(() => queryClient.clear());

// The mocked time moves on by a second with each call, because buttons ignore a second press within
// half a second.
let now = 0;
jest.spyOn(performance, 'now').mockImplementation(() => (now += 1000));

async function open(roleId: string | null) {
  setActiveCommunityRoleId(roleId);
  render(<CommunityCreateScreen />, { wrapper: CommunityTestWrapper });
  await waitForResponses();
}
const field = () => screen.getByPlaceholderText("What's happening?");
const press = (name: string) => act(async () => fireEvent.press(screen.getByLabelText(name)));
async function chooseImage(uri: string) {
  jest.mocked(pickImages).mockResolvedValueOnce([{ uri, width: 4, height: 3 }]);
  await press('Choose an image');
}
const getDraft = (roleId: string) => atomStore.get(communityDraftsAtom)[`u1:${roleId}`];

test('each role has its own draft, which stays after a failed post and after leaving the screen', async () => {
  await open('r1');
  await chooseImage('dance.gif');
  expect(getDraft('r1')).toEqual({ content: '', imageUri: null, autoGenerateComments: false });
  fireEvent.changeText(field(), 'First snow');
  await chooseImage('snow.png');
  await act(async () => fireEvent.press(screen.getByText('Post')));
  expect(toast.error).toHaveBeenLastCalledWith('Post failed, please try again', expect.anything());
  const draft = { content: 'First snow', imageUri: 'kept.jpg', autoGenerateComments: false };
  expect(getDraft('r1')).toEqual(draft);

  await act(async () => setActiveCommunityRoleId('r2'));
  expect(field().props.value).toBe('');
  fireEvent.changeText(field(), 'Rain');
  screen.unmount();
  await open('r1');
  expect(field().props.value).toBe('First snow');
  expect(getDraft('r1')).toEqual(draft);
  expect(files.delete).not.toHaveBeenCalled();
});

test('an image that is copied slowly does not replace an image that was chosen later', async () => {
  await open('r1');
  let finishFirst = (_name: string) => {};
  jest
    .mocked(saveToLocalFile)
    .mockReturnValueOnce(new Promise((resolve) => (finishFirst = resolve)));
  await chooseImage('slow.png');
  await chooseImage('snow.png');
  expect(getDraft('r1')?.imageUri).toBe('kept.jpg');
  await act(async () => finishFirst('slow.jpg'));
  expect(getDraft('r1')?.imageUri).toBe('kept.jpg');
  expect(jest.mocked(files.delete).mock.calls).toEqual([['documents/slow.jpg']]);
});

test('an image that is still being copied does not appear after the user has removed the image', async () => {
  await open('r1');
  await chooseImage('broken.png');
  fireEvent(screen.UNSAFE_getAllByType(Image).at(-1)!, 'error');
  let finishCopy = (_name: string) => {};
  jest
    .mocked(saveToLocalFile)
    .mockReturnValueOnce(new Promise((resolve) => (finishCopy = resolve)));
  jest.mocked(pickImages).mockResolvedValueOnce([{ uri: 'slow.png', width: 4, height: 3 }]);
  await act(async () => fireEvent.press(screen.getByText('Upload again')));
  await press('Delete Image');
  await act(async () => finishCopy('slow.jpg'));
  expect(getDraft('r1')?.imageUri).toBeNull();
  expect(files.delete).toHaveBeenLastCalledWith('documents/slow.jpg');
});

function renderComposer(publish: () => Promise<void>): void {
  const role = atomStore.get(contactsAtom)[0]!;
  render(
    <PostComposer draftKey="u1:r1" role={role} author={{ name: 'Robin' }} onPublish={publish} />,
    { wrapper: CommunityTestWrapper },
  );
}

test('publishing a post deletes its draft and closes the screen', async () => {
  const publish = jest.fn(async () => undefined);
  renderComposer(publish);
  fireEvent.changeText(field(), 'First snow');
  await act(async () => fireEvent.press(screen.getByText('Post')));
  expect(publish).toHaveBeenCalledTimes(1);
  expect(getDraft('r1')).toBeUndefined();
  expect(mockBack).toHaveBeenCalledTimes(1);
});

test('while a post is being published, its reopened draft can be changed, but not published again', async () => {
  let finishPublishing = () => {};
  const publish = jest.fn(() => new Promise<void>((resolve) => (finishPublishing = resolve)));
  renderComposer(publish);
  fireEvent.changeText(field(), 'First snow');
  await act(async () => fireEvent.press(screen.getByText('Post')));
  screen.unmount();
  renderComposer(publish);
  fireEvent.changeText(field(), 'Second snow');
  await act(async () => fireEvent.press(screen.getByText('Posting...')));
  await act(async () => finishPublishing());
  expect(publish).toHaveBeenCalledTimes(1);
  expect(getDraft('r1')?.content).toBe('Second snow');
});

test('discarding a draft deletes the text and the image', async () => {
  await open('r1');
  await press('Back');
  expect(mockBack).toHaveBeenCalledTimes(1);
  await chooseImage('snow.png');
  await press('Back');
  expect(mockBack).toHaveBeenCalledTimes(1);
  const discard = jest.mocked(showAlert).mock.lastCall?.[2]?.[1];
  act(() => discard?.onPress?.());
  expect(mockBack).toHaveBeenCalledTimes(2);
  expect(getDraft('r1')).toBeUndefined();
  expect(files.delete).toHaveBeenCalledWith('documents/kept.jpg');
});

test('without a role, there is no form, because its text could be neither saved nor posted', async () => {
  await open(null);
  screen.getByText('This character has been deleted');
  expect(screen.queryByPlaceholderText("What's happening?")).toBeNull();
});
