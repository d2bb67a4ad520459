import { isPicture } from '@/core/media';
import { showAlert } from '@/platform/alert';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { choosePicture } from './choosePicture';

jest.mock('@/platform/images', () => ({ pickImages: jest.fn() }));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));
jest.mock('@/core/media', () => ({
  ...jest.requireActual('@/core/media'),
  isPicture: jest.fn(async (uri: string) => !uri.includes('text')),
}));

const LIMIT = 20971520;

beforeEach(() => jest.clearAllMocks());

test.each([
  ['one without a known size', { uri: 'a.HEIF' }, true],
  ['the largest', { uri: 'blob:a', mimeType: 'image/png', fileSize: LIMIT - 1 }, true],
  ['one that is too large', { uri: 'a.png', fileSize: LIMIT }, false],
  ['a moving one', { uri: 'a.gif', mimeType: 'image/gif' }, false],
  ['a text by the name of a picture', { uri: 'text.png' }, false],
])('a picture can be sent or not: %s', async (_, picture, isAllowed) => {
  jest.mocked(pickImages).mockResolvedValue([{ width: 1, height: 1, ...picture }]);
  const onChosen = jest.fn();
  await choosePicture('chat', onChosen);
  expect(onChosen.mock.calls).toEqual(isAllowed ? [[picture.uri]] : []);
  const told =
    jest.mocked(showAlert).mock.calls.length + jest.mocked(toast.error).mock.calls.length;
  expect(told).toBe(isAllowed ? 0 : 1);
  if (isAllowed) expect(isPicture).toHaveBeenCalledWith(picture.uri);
});
