import { act, renderHook } from '@testing-library/react-native';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { saveToLocalFile } from '@/core/media/localFiles';
import { atomStore, personalFeedCoverAtom } from '@/core/state';
import { checkImage } from '@/core/uploads/checkImage';
import { files } from '@/platform/files';
import { pickImages, type MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { usePersonalFeedCover } from './usePersonalFeedCover';

jest.mock('@/core/media/localFiles', () => ({
  resolveImageUri: (name?: string) => name && `documents/${name}`,
  saveToLocalFile: jest.fn(),
}));
jest.mock('@/core/media/copyPhotoWithoutMetadata', () => ({ isReadableImage: async () => true }));
jest.mock('@/core/uploads/checkImage', () => ({ checkImage: jest.fn() }));
jest.mock('@/platform/files', () => ({ files: { delete: jest.fn() } }));
jest.mock('@/platform/images', () => ({ pickImages: jest.fn(), revokeBrowserImageUrl: jest.fn() }));

const reply = (success: boolean) => ({ success, imageUrl: '', file: { key: '' } });

beforeEach(() => {
  jest.clearAllMocks();
  atomStore.set(personalFeedCoverAtom, { anna: 'old.jpg', ben: 'his.jpg' });
  jest.mocked(pickImages).mockResolvedValue([{ uri: 'sea.png', width: 4, height: 3 }]);
  jest.mocked(checkImage).mockResolvedValue(reply(true));
  jest.mocked(saveToLocalFile).mockResolvedValue('new.jpg');
  jest.mocked(files.delete).mockResolvedValue();
});

const pick = async () => {
  const { result } = renderHook(() => usePersonalFeedCover('anna'));
  await act(() => result.current.pickCover());
  expect(result.current.crop.uri).toBe('sea.png');
  await act(() => result.current.crop.onConfirm('cropped.jpg' as MetadataFreeImageUri));
  expect(result.current.crop.uri).toBeNull();
  return result.current.uri;
};

test('a new cover replaces the old one, but not those of other accounts', async () => {
  expect(await pick()).toBe('documents/new.jpg');
  expect(jest.mocked(checkImage).mock.calls).toEqual([['cropped.jpg']]);
  expect(atomStore.get(personalFeedCoverAtom)).toEqual({ anna: 'new.jpg', ben: 'his.jpg' });
  expect(jest.mocked(files.delete).mock.calls).toEqual([['documents/old.jpg']]);
});

test.each([
  ['is refused', 1, () => jest.mocked(checkImage).mockResolvedValue(reply(false))],
  ['cannot be sent', 1, () => jest.mocked(checkImage).mockRejectedValue(new Error('Offline'))],
  [
    'is accepted after the user has signed out',
    0,
    () =>
      jest.mocked(checkImage).mockImplementation(async () => {
        abortAllRunningTasksOfSession();
        return reply(true);
      }),
  ],
])('keeps the old cover if the new image %s', async (_, errors, fail) => {
  fail();
  expect(await pick()).toBe('documents/old.jpg');
  expect(toast.error).toHaveBeenCalledTimes(errors);
  expect(files.delete).not.toHaveBeenCalled();
});
