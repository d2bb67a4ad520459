import { isReadableImage } from '@/core/media';
import { showAlert } from '@/platform/alert';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { chooseImage } from './chooseImage';

jest.mock('@/platform/images', () => ({ pickImages: jest.fn() }));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));
jest.mock('@/core/media', () => ({
  ...jest.requireActual('@/core/media'),
  isReadableImage: jest.fn(async (uri: string) => !uri.includes('text')),
}));

const LIMIT = 20971520;

beforeEach(() => jest.clearAllMocks());

test.each([
  ['of unknown size', { uri: 'a.HEIF' }, true],
  [
    'just below the size limit',
    { uri: 'blob:a', mimeType: 'image/png', fileSize: LIMIT - 1 },
    true,
  ],
  ['that is too large', { uri: 'a.png', fileSize: LIMIT }, false],
  ['in GIF format', { uri: 'a.gif', mimeType: 'image/gif' }, false],
  ['whose content is text', { uri: 'text.png' }, false],
])('an image %s is sent or refused with a message', async (_, image, isAllowed) => {
  jest.mocked(pickImages).mockResolvedValue([{ width: 1, height: 1, ...image }]);
  expect(await chooseImage('chat')).toBe(isAllowed ? image.uri : undefined);
  const messageCount =
    jest.mocked(showAlert).mock.calls.length + jest.mocked(toast.error).mock.calls.length;
  expect(messageCount).toBe(isAllowed ? 0 : 1);
  if (isAllowed) expect(isReadableImage).toHaveBeenCalledWith(image.uri);
});
