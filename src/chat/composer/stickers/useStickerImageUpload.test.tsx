import { act, renderHook } from '@testing-library/react-native';
import { checkStickerImage } from '@/ai/stickers';
import { i18n } from '@/core/i18n';
import { copyPhotoWithoutMetadata, INVALID_IMAGE_TEXT, isReadableImage } from '@/core/media';
import { uploadImage } from '@/core/uploads';
import { showAlert } from '@/platform/alert';
import { pickImages, type MetadataFreeImageUri, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useStickerImageUpload } from './useStickerImageUpload';

jest.mock('@/ai/stickers', () => ({ checkStickerImage: jest.fn() }));
jest.mock('@/core/uploads', () => ({ uploadImage: jest.fn() }));
jest.mock('@/core/media', () => ({
  ...jest.requireActual('@/core/media'),
  isReadableImage: jest.fn(),
  copyPhotoWithoutMetadata: jest.fn(),
}));
jest.mock('@/platform/images', () => ({
  pickImages: jest.fn(),
  revokeBrowserImageUrl: jest.fn(),
}));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));

const stored = (uri: string) => ({ success: true, file: { key: `stored ${uri}` } });

beforeEach(() => {
  jest.clearAllMocks();
  jest.mocked(isReadableImage).mockResolvedValue(true);
  jest.mocked(copyPhotoWithoutMetadata).mockImplementation(async (uri) => ({
    uri: `drawn ${uri}` as MetadataFreeImageUri,
    width: 1,
    height: 1,
  }));
  jest.mocked(uploadImage).mockImplementation(async (uri) => stored(uri));
  jest.mocked(checkStickerImage).mockResolvedValue({ success: true });
});

function setUp() {
  const { result } = renderHook(() => useStickerImageUpload());
  const choose = (picture: { uri: string; mimeType?: string; fileSize?: number }) => {
    jest.mocked(pickImages).mockResolvedValueOnce([{ width: 1, height: 1, ...picture }]);
    return act(() => result.current.choose());
  };
  return { result, choose };
}

test('an image is redrawn before its upload, unless it is a GIF', async () => {
  const { result, choose } = setUp();
  await choose({ uri: 'a.png' });
  expect(result.current).toMatchObject({
    previewUri: 'a.png',
    isUploading: false,
    file: { key: 'stored drawn a.png' },
  });
  await choose({ uri: 'blob:b', mimeType: 'image/gif' });
  expect(result.current.file?.key).toBe('stored blob:b');
});

test.each([{ uri: 'a.svg' }, { uri: 'picture' }, { uri: 'a.png', fileSize: 2097152 }])(
  '%j is not uploaded',
  async (picture) => {
    const { result, choose } = setUp();
    await choose(picture);
    expect(showAlert).toHaveBeenCalledTimes(1);
    expect(uploadImage).not.toHaveBeenCalled();
    expect(result.current.previewUri).toBeUndefined();
  },
);

test.each([
  ['a text file with the extension of an image', { uri: 'a.png' }],
  ['a damaged GIF', { uri: 'b.gif', mimeType: 'image/gif' }],
])('%s is refused with a message', async (_, picture) => {
  jest.mocked(isReadableImage).mockResolvedValue(false);
  const { result, choose } = setUp();
  await choose(picture);
  expect(jest.mocked(toast.error).mock.lastCall?.[0]).toBe(i18n.t(INVALID_IMAGE_TEXT));
  expect(uploadImage).not.toHaveBeenCalled();
  expect(result.current.isUploading).toBe(false);
  expect(result.current.previewUri).toBeUndefined();
});

test.each([
  [
    'the storage refuses it',
    () => jest.mocked(uploadImage).mockResolvedValue({ ...stored(''), success: false }),
  ],
  [
    'moderation refuses it',
    () => jest.mocked(checkStickerImage).mockResolvedValue({ success: false }),
  ],
  ['the upload fails', () => jest.mocked(uploadImage).mockRejectedValue(new Error('offline'))],
])('the image is removed when %s', async (_, fail) => {
  fail();
  const { result, choose } = setUp();
  await choose({ uri: 'a.png' });
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(result.current).toMatchObject({ isUploading: false });
  expect([result.current.previewUri, result.current.file]).toEqual([undefined, undefined]);
});

test('an image that the user picks while the previous one is refused is uploaded', async () => {
  const { result } = setUp();
  let refuseFirst = () => {};
  let pickSecond = (_images: PickedImage[]) => {};
  jest
    .mocked(checkStickerImage)
    .mockReturnValueOnce(
      new Promise((resolve) => (refuseFirst = () => resolve({ success: false }))),
    );
  jest
    .mocked(pickImages)
    .mockResolvedValueOnce([{ uri: 'first.png', width: 1, height: 1 }])
    .mockReturnValueOnce(new Promise((resolve) => (pickSecond = resolve)));
  await act(async () => void result.current.choose());
  await act(async () => void result.current.choose());
  await act(async () => refuseFirst());
  expect(result.current.previewUri).toBeUndefined();
  await act(async () => pickSecond([{ uri: 'second.png', width: 1, height: 1 }]));
  expect(result.current.file?.key).toBe('stored drawn second.png');
});

test('an image that is refused after the user has replaced it shows no message', async () => {
  const { result, choose } = setUp();
  let refuseFirst = () => {};
  jest
    .mocked(checkStickerImage)
    .mockReturnValueOnce(
      new Promise((resolve) => (refuseFirst = () => resolve({ success: false }))),
    );
  jest.mocked(pickImages).mockResolvedValueOnce([{ uri: 'first.png', width: 1, height: 1 }]);
  await act(async () => void result.current.choose());
  await choose({ uri: 'second.png' });
  await act(async () => refuseFirst());
  expect(toast.error).not.toHaveBeenCalled();
  expect(result.current.file?.key).toBe('stored drawn second.png');
});

test('an upload from before the modal was closed does not replace the next image', async () => {
  const { result, choose } = setUp();
  let finish = (_response: ReturnType<typeof stored>) => {};
  jest.mocked(uploadImage).mockReturnValueOnce(new Promise((resolve) => (finish = resolve)));
  jest.mocked(pickImages).mockResolvedValueOnce([{ uri: 'first.png', width: 1, height: 1 }]);
  let first: Promise<void> | undefined;
  await act(async () => {
    first = result.current.choose();
  });
  act(() => result.current.clear());
  await choose({ uri: 'second.png' });
  finish(stored('first'));
  await act(() => first);
  expect(result.current.file?.key).toBe('stored drawn second.png');
});
