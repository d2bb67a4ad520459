import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { PrimitiveAtom } from 'jotai';
import { useEffect, useLayoutEffect, type EffectCallback } from 'react';
import { hasBalanceOrShowToast } from '@/core/balance';
import { checkLocalImage, saveToLocalFile } from '@/core/media/localFiles';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  atomStore,
  momentDraftAtom,
  momentsAtom,
  shouldScrollMomentsToTopAtom,
} from '@/core/state';
import { checkImage } from '@/core/uploads/checkImage';
import { showAlert } from '@/platform/alert';
import { files } from '@/platform/files';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { processImageUnderstanding } from '../store/imageUnderstanding';
import { isPostingMomentAtom } from '../store/momentDraft';
import { CreateMoment } from './CreateMoment';

const mockBack = jest.fn();
let mockIsFocused = true;
const mockUseEffect = useEffect;
jest.mock('expo-router', () => ({
  router: { canGoBack: () => true, back: () => mockBack() },
  useFocusEffect: (effect: EffectCallback) =>
    mockUseEffect(() => (mockIsFocused ? effect() : undefined), [effect, mockIsFocused]),
  useNavigation: () => ({ isFocused: () => mockIsFocused }),
  usePathname: () => '/moments/create',
}));
jest.mock('@/core/balance', () => ({ hasBalanceOrShowToast: jest.fn() }));
jest.mock('@/core/media/localFiles', () => ({
  checkLocalImage: jest.fn(),
  resolveImageUri: (name?: string) =>
    name?.startsWith('https:') ? name : name && `documents/${name}`,
  saveToLocalFile: jest.fn(),
}));
jest.mock('@/core/media/copyPhotoWithoutMetadata', () => ({
  INVALID_IMAGE_TEXT: 'No picture',
  isReadableImage: async (uri: string) => uri !== 'text.png',
  copyPhotoWithoutMetadata: async (uri: string) => ({ uri: `redrawn ${uri}` }),
}));
jest.mock('@/core/uploads/checkImage', () => ({ checkImage: jest.fn() }));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));
jest.mock('@/platform/files', () => ({
  files: {
    cacheDirectory: 'cache/',
    delete: jest.fn(),
    download: jest.fn(async () => ({ status: 200 })),
  },
}));
jest.mock('@/platform/images', () => ({
  getSizeInPixels: async () => ({ width: 4, height: 3 }),
  pickImages: jest.fn(),
  revokeBrowserImageUrl: jest.fn(),
}));
jest.mock('../store/imageUnderstanding', () => ({ processImageUnderstanding: jest.fn() }));

const UPLOADED = 'https://pictures.test/k.jpg';

const TEXT_CHECK = 'POST /v1/ai/text/check';
const approved = { [TEXT_CHECK]: { body: { isApproved: true } } };

beforeEach(() => {
  jest.clearAllMocks();
  mockIsFocused = true;
  storeSession('anna');
  atomStore.set(momentsAtom, []);
  atomStore.set(momentDraftAtom, null);
  mockApi(approved);
  jest.mocked(hasBalanceOrShowToast).mockResolvedValue(true);
  jest
    .mocked(checkImage)
    .mockResolvedValue({ success: true, imageUrl: UPLOADED, file: { key: 'k.jpg' } });
  jest.mocked(checkLocalImage).mockResolvedValue(true);
  jest.mocked(saveToLocalFile).mockResolvedValue('kept.jpg');
  jest.mocked(files.delete).mockResolvedValue();
  jest.mocked(processImageUnderstanding).mockResolvedValue('');
});
afterAll(() => queryClient.clear());

// The mocked time moves on by a second with each call, because buttons ignore a second press within
// half a second.
let now = 0;
jest.spyOn(performance, 'now').mockImplementation(() => (now += 1000));

const composer = () => (
  <QueryClientProvider client={queryClient}>
    <CreateMoment />
  </QueryClientProvider>
);
const open = () => render(composer());
/** Opens another screen above the composer, or closes that screen again. */
function setCovered(isCovered: boolean): void {
  mockIsFocused = !isCovered;
  screen.rerender(composer());
}
const field = () => screen.getByPlaceholderText('Share your thoughts...');
const write = (text: string) => fireEvent.changeText(field(), text);
const chooseImage = async (uri: string) => {
  jest.mocked(pickImages).mockResolvedValueOnce([{ uri, width: 4, height: 3 }]);
  await act(async () => fireEvent.press(screen.getByLabelText('Image')));
};
/**
 * Opens a simulated file dialog, and returns a function that chooses an image in the dialog. Until
 * then, a test can use the screen, because browsers do not block the page during a file dialog.
 */
async function openFileDialog() {
  let choose = (_images: { uri: string; width: number; height: number }[]) => {};
  jest.mocked(pickImages).mockReturnValueOnce(new Promise((resolve) => (choose = resolve)));
  await act(async () => fireEvent.press(screen.getByLabelText('Image')));
  return (uri: string) => act(async () => choose([{ uri, width: 4, height: 3 }]));
}
/**
 * Delays the moderation of the text, so that the post has to wait. Returns a function that approves
 * the text.
 */
function delayTextCheck() {
  let approve = () => {};
  const approval = new Promise<{ body: object }>((resolve) => {
    approve = () => resolve({ body: { isApproved: true } });
  });
  mockApi({ [TEXT_CHECK]: () => approval });
  return () => act(async () => approve());
}
const post = () => act(async () => fireEvent.press(screen.getByText('Post')));
const getDraft = () => atomStore.get(momentDraftAtom);

test('posts and uploads a text with an image once, and deletes the draft', async () => {
  open();
  write(' First snow ');
  await chooseImage('snow.png');
  expect(saveToLocalFile).toHaveBeenCalledWith('redrawn snow.png');
  expect(getDraft()).toEqual({ content: ' First snow ', image: 'kept.jpg', visibility: 'public' });

  let approve = () => {};
  mockApi({
    [TEXT_CHECK]: () =>
      new Promise((resolve) => (approve = () => resolve({ body: { isApproved: true } }))),
  });
  await post();
  await act(async () => fireEvent.press(screen.getByText('Posting...')));
  expect(field().props.editable).toBe(false);
  expect(!!screen.queryByLabelText('Delete Image')).toBe(false);
  await waitFor(() => {
    approve();
    expect(mockBack).toHaveBeenCalledTimes(1);
  });

  const moments = atomStore.get(momentsAtom);
  expect(moments).toMatchObject([
    {
      userId: 'anna',
      content: 'First snow',
      image: `${UPLOADED}#4x3`,
      imageUnderstandStatus: 'pending',
    },
  ]);
  expect(processImageUnderstanding).toHaveBeenCalledWith(moments[0]?.id, { key: 'k.jpg' });
  expect(checkImage).toHaveBeenCalledTimes(1);
  expect(getDraft()).toBeNull();
  expect(files.delete).toHaveBeenCalledWith('documents/kept.jpg');
});

test('downloads an image that is only on the server for the check, and deletes the copy', async () => {
  atomStore.set(momentDraftAtom, { content: '', image: `${UPLOADED}#4x3`, visibility: 'public' });
  open();
  await post();
  await waitFor(() => expect(atomStore.get(momentsAtom)).toHaveLength(1));
  const [[from, copy]] = jest.mocked(files.download).mock.calls as [[string, string]];
  expect(from).toBe(UPLOADED);
  expect(checkImage).toHaveBeenCalledWith(copy);
  expect(files.delete).toHaveBeenCalledWith(copy);
});

test.each([
  ['the text is refused', () => mockApi({ [TEXT_CHECK]: { body: { isApproved: false } } })],
  ['there is no network', () => mockApi({ [TEXT_CHECK]: { status: 0 } })],
  ['the balance is too low', () => jest.mocked(hasBalanceOrShowToast).mockResolvedValue(false)],
  [
    'the image is refused',
    () =>
      jest
        .mocked(checkImage)
        .mockResolvedValue({ success: false, imageUrl: '', file: { key: '' } }),
  ],
])('posts nothing and keeps the draft if %s', async (_, fail) => {
  allowLogs('发布失败: Network Error');
  open();
  write('First snow');
  await chooseImage('snow.png');
  fail();
  await post();
  await waitFor(() => expect(!!screen.queryByText('Post')).toBe(true));
  expect(atomStore.get(momentsAtom)).toEqual([]);
  expect(getDraft()).toMatchObject({ content: 'First snow', image: 'kept.jpg' });
  expect(mockBack).not.toHaveBeenCalled();
});

test('a post that is in progress when the user leaves ends once, and clears the draft', async () => {
  let approve = () => {};
  mockApi({
    [TEXT_CHECK]: () =>
      new Promise((resolve) => (approve = () => resolve({ body: { isApproved: true } }))),
  });
  atomStore.set(shouldScrollMomentsToTopAtom, false);
  const first = open();
  write('First snow');
  await post();
  first.unmount();

  open();
  expect(field().props.value).toBe('First snow');
  await act(async () => fireEvent.press(screen.getByText('Posting...')));
  await waitFor(() => {
    approve();
    expect(field().props.value).toBe('');
  });
  expect(atomStore.get(momentsAtom)).toHaveLength(1);
  expect(atomStore.get(shouldScrollMomentsToTopAtom)).toBe(true);
  expect(mockBack).not.toHaveBeenCalled();
});

test('a post that ends while the screen is opening leaves no text in the form', () => {
  const isPostingAtom = isPostingMomentAtom as PrimitiveAtom<boolean>;
  /**
   * Simulates an upload that ends after the first render of the form, but before the form's effects
   * run.
   */
  function PostEnd() {
    useLayoutEffect(() => {
      atomStore.set(momentDraftAtom, null);
      atomStore.set(isPostingAtom, false);
    }, []);
    return null;
  }
  atomStore.set(momentDraftAtom, { content: 'First snow', image: null, visibility: 'public' });
  atomStore.set(isPostingAtom, true);
  render(
    <QueryClientProvider client={queryClient}>
      <CreateMoment />
      <PostEnd />
    </QueryClientProvider>,
  );
  expect(field().props.value).toBe('');
});

test('restores a draft, but not an image whose file is missing', async () => {
  const savedDraft = { content: 'First snow', image: 'old.jpg', visibility: 'public' } as const;
  atomStore.set(momentDraftAtom, savedDraft);
  open().unmount();
  expect(getDraft()).toEqual(savedDraft);

  jest.mocked(checkLocalImage).mockResolvedValue(false);
  open();
  await waitFor(() => expect(getDraft()).toMatchObject({ content: 'First snow', image: null }));
  expect(field().props.value).toBe('First snow');
  expect(toast.success).toHaveBeenCalledWith('Draft restored', { duration: 2000 });
  write('  ');
  expect(getDraft()).toBeNull();
});

test('keeps the image if the new one cannot be used, and replaces it otherwise', async () => {
  open();
  await chooseImage('snow.png');
  await chooseImage('dance.gif');
  expect(showAlert).toHaveBeenCalledTimes(1);
  await chooseImage('text.png');
  expect(toast.error).toHaveBeenCalledWith('No picture');
  expect(getDraft()?.image).toBe('kept.jpg');

  jest.mocked(saveToLocalFile).mockResolvedValue('newer.jpg');
  await chooseImage('rain.png');
  expect(getDraft()?.image).toBe('newer.jpg');
  expect(files.delete).toHaveBeenCalledWith('documents/kept.jpg');

  fireEvent.press(screen.getByLabelText('Delete Image'));
  expect(getDraft()).toBeNull();
  expect(files.delete).toHaveBeenCalledWith('documents/newer.jpg');
});

test('the draft cannot be posted until all chosen images have been added, and the last one wins', async () => {
  const finishSaving: ((name: string) => void)[] = [];
  const save = () => new Promise<string>((resolve) => finishSaving.push(resolve));
  jest.mocked(saveToLocalFile).mockImplementation(save);
  open();
  write('First snow');
  const chooseInFirstDialog = await openFileDialog();
  const chooseInSecondDialog = await openFileDialog();
  await chooseInFirstDialog('large.png');
  await chooseInSecondDialog('small.png');

  await act(async () => finishSaving[1]!('small.jpg'));
  await post();
  expect(atomStore.get(momentsAtom)).toEqual([]);
  await act(async () => finishSaving[0]!('large.jpg'));
  expect(getDraft()?.image).toBe('small.jpg');
  expect(jest.mocked(files.delete).mock.calls).toEqual([['documents/large.jpg']]);
  await post();
  await waitFor(() => expect(atomStore.get(momentsAtom)).toHaveLength(1));
});

test('an image that is chosen during a post does not replace the image that is being posted', async () => {
  open();
  write('First snow');
  await chooseImage('snow.png');
  const chooseInDialog = await openFileDialog();
  const approveText = delayTextCheck();
  await post();
  jest.mocked(saveToLocalFile).mockResolvedValue('late.jpg');
  await chooseInDialog('late.png');
  expect(files.delete).not.toHaveBeenCalledWith('documents/kept.jpg');

  await approveText();
  await waitFor(() => expect(mockBack).toHaveBeenCalledTimes(1));
  expect(checkImage).toHaveBeenCalledWith('documents/kept.jpg');
  expect(getDraft()).toBeNull();
});

describe('if a post ends while another screen covers the composer', () => {
  /** Posts a text, and opens another screen above the composer before the post is complete. */
  async function postWhileCovered() {
    write('First snow');
    const approveText = delayTextCheck();
    await post();
    setCovered(true);
    await approveText();
    await waitFor(() => expect(atomStore.get(momentsAtom)).toHaveLength(1));
    expect(mockBack).not.toHaveBeenCalled();
  }

  test('the form is empty when the user returns', async () => {
    open();
    await postWhileCovered();
    setCovered(false);
    expect(field().props.value).toBe('');
  });

  test('an image that is chosen afterwards does not restore the posted text', async () => {
    open();
    const chooseInDialog = await openFileDialog();
    await postWhileCovered();
    await chooseInDialog('rain.png');
    expect(getDraft()).toMatchObject({ content: '', image: 'kept.jpg' });
  });
});

test('if the user signs out while a moment is being added, deletes the local image nevertheless', async () => {
  jest.mocked(processImageUnderstanding).mockImplementation(async () => {
    abortAllRunningTasksOfSession();
    return '';
  });
  open();
  await chooseImage('snow.png');
  await post();
  await waitFor(() => expect(files.delete).toHaveBeenCalledWith('documents/kept.jpg'));
  expect(mockBack).not.toHaveBeenCalled();
});
