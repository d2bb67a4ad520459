import { act, renderHook } from '@testing-library/react-native';
import { checkStickerImage } from '@/ai/stickers';
import { i18n } from '@/core/i18n';
import { isPicture, NOT_A_PICTURE, redrawPhoto } from '@/core/media';
import { uploadImage } from '@/core/uploads';
import { showAlert } from '@/platform/alert';
import { pickImages, type DrawnPicture } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useStickerPicture } from './useStickerPicture';

jest.mock('@/ai/stickers', () => ({ checkStickerImage: jest.fn() }));
jest.mock('@/core/uploads', () => ({ uploadImage: jest.fn() }));
jest.mock('@/core/media', () => ({
  ...jest.requireActual('@/core/media'),
  isPicture: jest.fn(),
  redrawPhoto: jest.fn(),
}));
jest.mock('@/platform/images', () => ({
  pickImages: jest.fn(),
  releaseImage: jest.fn(),
}));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));

const stored = (uri: string) => ({ success: true, file: { key: `stored ${uri}` } });

beforeEach(() => {
  jest.clearAllMocks();
  jest.mocked(isPicture).mockResolvedValue(true);
  jest.mocked(redrawPhoto).mockImplementation(async (uri) => ({
    uri: `drawn ${uri}` as DrawnPicture,
    width: 1,
    height: 1,
  }));
  jest.mocked(uploadImage).mockImplementation(async (uri) => stored(uri));
  jest.mocked(checkStickerImage).mockResolvedValue({ success: true });
});

function setUp() {
  const { result } = renderHook(() => useStickerPicture());
  const choose = (picture: { uri: string; mimeType?: string; fileSize?: number }) => {
    jest.mocked(pickImages).mockResolvedValueOnce([{ width: 1, height: 1, ...picture }]);
    return act(() => result.current.choose());
  };
  return { result, choose };
}

test('a picture is drawn anew before its upload, unless it moves', async () => {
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
  '%j never leaves the device',
  async (picture) => {
    const { result, choose } = setUp();
    await choose(picture);
    expect(showAlert).toHaveBeenCalledTimes(1);
    expect(uploadImage).not.toHaveBeenCalled();
    expect(result.current.previewUri).toBeUndefined();
  },
);

test.each([
  ['a text by the name of a picture', { uri: 'a.png' }],
  ['a broken moving one', { uri: 'b.gif', mimeType: 'image/gif' }],
])('%s is refused in words', async (_, picture) => {
  jest.mocked(redrawPhoto).mockRejectedValue(new Error('no pixels'));
  jest.mocked(isPicture).mockResolvedValue(false);
  const { result, choose } = setUp();
  await choose(picture);
  expect(jest.mocked(toast.error).mock.lastCall?.[0]).toBe(i18n.t(NOT_A_PICTURE));
  expect(uploadImage).not.toHaveBeenCalled();
  expect(result.current.isUploading).toBe(false);
  expect(result.current.previewUri).toBeUndefined();
});

test.each([
  [
    'the storage refuses',
    () => jest.mocked(uploadImage).mockResolvedValue({ ...stored(''), success: false }),
  ],
  ['the check refuses', () => jest.mocked(checkStickerImage).mockResolvedValue({ success: false })],
  ['does not get through', () => jest.mocked(uploadImage).mockRejectedValue(new Error('offline'))],
])('a picture that %s is gone again', async (_, fail) => {
  fail();
  const { result, choose } = setUp();
  await choose({ uri: 'a.png' });
  expect(toast.error).toHaveBeenCalledTimes(1);
  expect(result.current).toMatchObject({ isUploading: false });
  expect([result.current.previewUri, result.current.file]).toEqual([undefined, undefined]);
});

test('what was uploaded for a sheet that closed is not taken for the next picture', async () => {
  const { result, choose } = setUp();
  let finish = (_reply: ReturnType<typeof stored>) => {};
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
