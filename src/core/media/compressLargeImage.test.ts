/*
 * Checks how large images are scaled down and replaced, and which formats the AI accepts. Image
 * operations are mocked, and some tests also fake the file sizes, so the size decisions are tested
 * without decoding real pictures. The replacement test writes and reads files through `files`
 * instead.
 */
import { files } from '@/platform/files';
import { getSizeInPixels, resizeToJpeg, type MetadataFreeImageUri } from '@/platform/images';
import { compressImage } from './compressLargeImage';
import { canAiReadImage } from './canAiReadImage';
import { moveCompressedImageToTarget } from './moveCompressedImageToTarget';
import { processImage } from './processImage';

jest.mock('@/platform/images', () => ({ getSizeInPixels: jest.fn(), resizeToJpeg: jest.fn() }));

const MB = 1024 * 1024;
const PHOTO = 'file:///cache/photo.png';
const SMALL = 'file:///cache/small.jpg' as MetadataFreeImageUri;

/**
 * A URI that is not listed counts as a missing file.
 */
const setSizes = (sizes: Record<string, number>) =>
  jest
    .spyOn(files, 'getInfo')
    .mockImplementation(async (uri) =>
      uri in sizes ? { exists: true, size: sizes[uri] } : { exists: false },
    );

// The reset also clears recorded calls and the rejection that one test sets, so that "not called"
// refers to the current test alone.
beforeEach(() => {
  jest.mocked(resizeToJpeg).mockReset().mockResolvedValue({ uri: SMALL, width: 1, height: 1 });
});
afterEach(() => jest.restoreAllMocks());

// The limit applies to the width unless `portraitAware` is set and the image is taller than wide.
// The smaller of side and limit is used, so an image 1000 pixels wide keeps that width instead of
// growing to 1920.
it.each([
  ['a wide image', { width: 4000, height: 3000 }, false, { width: 1920 }],
  ['the longer side', { width: 1000, height: 3000 }, true, { height: 1920 }],
  ['no narrow image', { width: 1000, height: 3000 }, false, { width: 1000 }],
])('scales down %s', async (_, original, portraitAware, size) => {
  setSizes({ [PHOTO]: 3 * MB, [SMALL]: MB / 2 });
  jest.mocked(getSizeInPixels).mockResolvedValue(original);
  await expect(compressImage(PHOTO, 2, 1920, 0.7, portraitAware)).resolves.toEqual({
    uri: SMALL,
    originalSizeInMB: 3,
    compressedSizeInMB: 0.5,
    wasCompressed: true,
  });
  expect(resizeToJpeg).toHaveBeenCalledWith(PHOTO, size, 0.7);
});

it('does not compress a small image, and reports a missing file', async () => {
  setSizes({ [PHOTO]: 1.5 * MB });
  await expect(processImage(PHOTO)).resolves.toMatchObject({
    success: true,
    uri: PHOTO,
    wasCompressed: false,
  });
  await expect(processImage('file:///cache/gone.png')).resolves.toMatchObject({ success: false });
  expect(resizeToJpeg).not.toHaveBeenCalled();
});

// The size of 3 MB exceeds the default threshold of 2 MB, so resizing is attempted. Its rejection
// is caught and logged, and the caller gets the original URI.
it('uses the original if compression fails', async () => {
  setSizes({ [PHOTO]: 3 * MB });
  jest.spyOn(console, 'error').mockImplementation();
  jest.mocked(resizeToJpeg).mockRejectedValue(new Error('broken picture'));
  await expect(compressImage(PHOTO)).resolves.toMatchObject({ uri: PHOTO, wasCompressed: false });
});

// The result takes the extension of the compressed file, so a.png gives way to a.jpg, and callers
// must continue with the returned URI. No b.jpg was written, and in that case the compressed
// file's own URI comes back.
it('replaces the original file, also if the compressed one has another type', async () => {
  await files.writeText('file:///cache/a.png', 'large');
  await files.writeText('file:///cache/c.jpg', 'small');

  const moved = await moveCompressedImageToTarget('file:///cache/c.jpg', 'file:///cache/a.png');
  expect(moved).toBe('file:///cache/a.jpg');
  await expect(files.readText(moved)).resolves.toBe('small');
  await expect(files.getInfo('file:///cache/a.png')).resolves.toEqual({ exists: false });
  await expect(
    moveCompressedImageToTarget('file:///cache/c.jpg', 'file:///cache/b.jpg'),
  ).resolves.toBe('file:///cache/c.jpg');
});

// Either a known MIME type or a known extension is enough, so a.png passes despite its GIF type.
// Case is ignored, and the query is cut off before the extension is read. A blob URI has no
// extension and depends on its MIME type.
it.each([
  [{ uri: 'a.gif', mimeType: 'image/gif' }, false],
  [{ uri: 'a.png', mimeType: 'image/gif' }, true],
  [{ uri: 'photo.HEIC?size=2' }, true],
  [{ uri: 'blob:x', mimeType: 'IMAGE/JPEG' }, true],
  [{ uri: 'png' }, false],
])('allows the AI to read %j: %s', (asset, isAllowed) =>
  expect(canAiReadImage(asset)).toBe(isAllowed),
);
