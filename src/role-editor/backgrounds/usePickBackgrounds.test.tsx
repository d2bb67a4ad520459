import { act, renderHook } from '@testing-library/react-native';
import { router } from 'expo-router';
import { logger } from '@/core/diagnostics';
import '@/core/i18n';
import { atomStore, pickedPhotosAtom } from '@/core/state';
import { checkImage, type ImageCheckResult } from '@/core/uploads';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { usePickBackgrounds } from './usePickBackgrounds';

jest.mock('expo-router', () => ({
  router: { push: jest.fn() },
  useNavigation: () => ({ isFocused: () => true }),
}));
const mockRead = jest.fn(async (uri: string) => {
  if (uri.startsWith('broken')) throw new Error('No picture');
  return { uri, width: 1, height: 1 };
});
jest.mock('@/platform/images', () => ({
  pickImages: jest.fn(),
  getSizeInPixels: (uri: string) => mockRead(uri),
  revokeBrowserImageUrl: () => undefined,
}));
jest.mock('@/core/uploads', () => ({ checkImage: jest.fn() }));
jest.mock('@/core/media', () => ({
  ...jest.requireActual<object>('@/core/media'),
  getAssetFileBytes: async ({ uri, fileSize }: { uri: string; fileSize?: number }) =>
    fileSize ?? (uri.startsWith('huge') ? 9e6 : null),
  copyPhotoWithoutMetadata: (uri: string) => mockRead(uri),
}));
jest.spyOn(logger, 'warning').mockImplementation();

const shownToasts: string[] = [];
const recordToast = (text: unknown) => {
  shownToasts.push(String(text));
  return '';
};
jest.spyOn(toast, 'success').mockImplementation(recordToast);
jest.spyOn(toast, 'error').mockImplementation(recordToast);
jest.spyOn(toast, 'dismiss').mockImplementation((id) => void recordToast(`without ${id}`));

const createCheckedImage = (uri: string) =>
  ({ success: !uri.startsWith('bad'), imageUrl: `https://${uri}` }) as ImageCheckResult;

beforeEach(() => {
  jest.clearAllMocks();
  shownToasts.length = 0;
  jest.mocked(checkImage).mockImplementation(async (uri) => {
    if (uri.startsWith('lost')) throw new Error('offline');
    return createCheckedImage(uri);
  });
});

function open() {
  const onAccepted = jest.fn();
  const rendered = renderHook(() => usePickBackgrounds(onAccepted));
  /**
   * Simulates a user who picks photos from the album, and then saves `uris` on the photo picker
   * screen.
   */
  const pickAndSave = async (uris: string[]) => {
    jest.mocked(pickImages).mockResolvedValue([{ uri: 'picked', width: 1, height: 1 }]);
    await act(() => rendered.result.current(3));
    await act(async () => atomStore.get(pickedPhotosAtom)?.onSave(uris));
  };
  return { ...rendered, onAccepted, pickAndSave };
}

test.each([
  [['a', 'bad', 'c'], ['https://a', 'https://c'], ['Changed']],
  [['bad', 'bad'], null, [expect.stringContaining('sensitive')]],
  [['huge', 'huge'], null, [expect.stringContaining('too large')]],
  [['huge', 'b'], ['https://b'], ['Changed', expect.stringContaining('too large')]],
  [['a', 'broken'], ['https://a'], ['Changed', expect.stringContaining('not a picture')]],
  [['broken'], null, [expect.stringContaining('not a picture')]],
  [['lost', 'b'], null, [expect.stringContaining('upload failed')]],
  [['a', 'lost', 'c'], ['https://a'], ['Changed', expect.stringContaining('upload failed')]],
])('uploading %j adds %j', async (uris, accepted, expectedToasts) => {
  const { pickAndSave, onAccepted } = open();
  await pickAndSave(uris);
  expect(onAccepted.mock.calls).toEqual(accepted ? [[accepted]] : []);
  expect(shownToasts).toEqual(expectedToasts);
});

test('after the screen has closed, an upload adds nothing and shows no message', async () => {
  let finishUpload: (image: ImageCheckResult) => void = () => undefined;
  jest.mocked(checkImage).mockReturnValue(new Promise((resolve) => (finishUpload = resolve)));
  const { pickAndSave, onAccepted, unmount } = open();
  await pickAndSave(['a']);
  unmount();
  await act(async () => finishUpload(createCheckedImage('a')));
  expect(onAccepted).not.toHaveBeenCalled();
  expect(shownToasts).toEqual(['without checkImage']);
});

test('picked files of 5 MiB and files that are not images are refused', async () => {
  const { result } = open();
  const sizes = { a: 5242880, b: 5242879, c: undefined, broken: 7 };
  jest
    .mocked(pickImages)
    .mockResolvedValue(
      Object.entries(sizes).map(([uri, fileSize]) => ({ uri, fileSize, width: 1, height: 1 })),
    );
  await act(() => result.current(3));
  expect(pickImages).toHaveBeenCalledWith({ limit: 3 });
  expect(atomStore.get(pickedPhotosAtom)).toMatchObject({ uris: ['b', 'c'] });
  expect(router.push).toHaveBeenCalledWith('/chat/photo-picker');
  expect(shownToasts).toEqual([
    expect.stringContaining('too large'),
    expect.stringContaining('not a picture'),
  ]);
});
