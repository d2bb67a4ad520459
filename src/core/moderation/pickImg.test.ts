import { cropToJpeg, getSizeInPixels, pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { AbortedError, abortAllRunningTasksOfSession } from '../events';
import { checkImage } from '../uploads';
import { pickImg } from './pickImg';
import { pickAndSaveImage } from './pickAndSaveImage';

jest.mock('@/platform/images', () => ({
  pickImages: jest.fn(async () => [{ uri: 'picked', width: 1, height: 1 }]),
  getSizeInPixels: jest.fn(),
  cropToJpeg: jest.fn(async (_, { size }) => ({ uri: 'drawn', ...size })),
  revokeBrowserImageUrl: jest.fn(),
}));
jest.mock('../uploads', () => ({
  checkImage: jest.fn(async () => ({ success: true, imageUrl: 'https://picture' })),
}));

test('uploads a resized copy instead of the original file', async () => {
  jest.mocked(getSizeInPixels).mockResolvedValue({ width: 8192, height: 3 });
  await expect(pickImg()).resolves.toBe('https://picture');
  const size = { width: 2048, height: 1 };
  expect(cropToJpeg).toHaveBeenCalledWith('picked', expect.objectContaining({ size }));
  expect(jest.mocked(checkImage).mock.calls).toEqual([['drawn']]);
});

test('shows an error for a file that is not an image, and uploads nothing', async () => {
  jest.mocked(checkImage).mockClear();
  jest.mocked(getSizeInPixels).mockRejectedValue(new Error('Cannot decode'));
  const showError = jest.spyOn(toast, 'error');
  await expect(pickImg()).resolves.toBeNull();
  expect(pickImages).toHaveBeenCalled();
  expect(showError).toHaveBeenCalledTimes(1);
  expect(checkImage).not.toHaveBeenCalled();
});

test('returns only the newest image for one use, in whatever order the uploads end', async () => {
  jest.mocked(getSizeInPixels).mockResolvedValue({ width: 1, height: 1 });
  const uploads: { end(imageUrl: string, success?: boolean): void; fail(): void }[] = [];
  jest.mocked(checkImage).mockImplementation(
    () =>
      new Promise((resolve, reject) =>
        uploads.push({
          end: (imageUrl, success = true) => resolve({ success, imageUrl, file: { key: '' } }),
          fail: () => reject(new Error('offline')),
        }),
      ),
  );
  const uses = ['anna', 'anna', 'anna', 'noa'];
  const results = uses.map((place) => pickImg({ purpose: place }));
  await new Promise((resolve) => setTimeout(resolve));
  const showError = jest.spyOn(toast, 'error').mockClear();
  uploads[2]?.end('third');
  await results[2];
  uploads[0]?.end('first', false);
  uploads[1]?.fail();
  uploads[3]?.end('other');
  await expect(Promise.all(results)).resolves.toEqual([undefined, undefined, 'third', 'other']);
  expect(showError).not.toHaveBeenCalled();
});

test('an image that is picked after the session has ended is not uploaded', async () => {
  jest.mocked(checkImage).mockClear();
  const picking = pickImg();
  abortAllRunningTasksOfSession();
  await expect(picking).rejects.toThrow(AbortedError);
  expect(checkImage).not.toHaveBeenCalled();
});

test('saves the URL of the uploaded image before showing the result', async () => {
  const response = { success: true, imageUrl: 'https://picture', file: { key: '' } };
  jest.mocked(checkImage).mockResolvedValueOnce(response);
  const showSuccess = jest.spyOn(toast, 'success').mockClear();
  const save = jest.fn(async () => expect(showSuccess).not.toHaveBeenCalled());
  await pickAndSaveImage({ save, successText: '切换成功', errorText: '更新失败，请重试' });
  expect(save).toHaveBeenCalledWith('https://picture');
  expect(showSuccess).toHaveBeenCalledTimes(1);
});

test('shows an error for a failed upload, but not after a sign-out', async () => {
  expectLogs('Failed to pick, upload or save an image');
  const showError = jest.spyOn(toast, 'error').mockClear();
  const save = jest.fn();
  const pick = () => pickAndSaveImage({ save, errorText: '更新失败，请重试' });
  jest.mocked(checkImage).mockRejectedValue(new Error('offline'));
  await pick();
  expect(showError).toHaveBeenCalledTimes(1);

  const picking = pick();
  abortAllRunningTasksOfSession();
  await picking;
  expect(showError).toHaveBeenCalledTimes(1);
  expect(save).not.toHaveBeenCalled();
});
