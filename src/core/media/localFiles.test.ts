import { files } from '@/platform/files';
import { buildQiniuUrl } from '../uploads';
import { checkLocalImage, resolveImageUri, saveToLocalFile } from './localFiles';

const SVG_IMAGE = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg"/>';
const inDocuments = (name: string) => files.documentsDirectory + name;

describe('resolveImageUri', () => {
  it.each([
    ['abc.jpg', inDocuments('abc.jpg')],
    ['file:///old/Documents/abc.jpg', inDocuments('abc.jpg')],
    [' file:///old/Documents/abc.jpg', inDocuments('abc.jpg')],
    ['a..b/..c.jpg', inDocuments('a..b/..c.jpg')],
    ['100%.jpg', inDocuments('100%.jpg')],
    ['https://example.com/a.jpg', 'https://example.com/a.jpg'],
    [' https://example.com/a.jpg', ' https://example.com/a.jpg'],
    [SVG_IMAGE, SVG_IMAGE],
    ['data:image/png;base64,iVBORw0=', 'data:image/png;base64,iVBORw0='],
    ['/assets/icon.png', '/assets/icon.png'],
    // The URL of an uploaded image. Tests have no storage server, so the URL begins with the
    // address of the page.
    [buildQiniuUrl('image/a.jpg'), 'http://localhost/storage/image/a.jpg'],
  ])('resolves %s', (reference, uri) => expect(resolveImageUri(reference)).toBe(uri));

  it.each([
    undefined,
    '',
    '..',
    '../secret.db',
    'a/../../secret.db',
    '100%/%2e./secret.db',
    '%2e%2e%2fsecret.db',
    'file:///x/..',
    'file:///x/..%2Fsecret.db',
    '../secret.db?http://',
    '/assets/../../secret.db',
    '.',
    'file:///x/',
  ])('returns undefined for %s', (reference) => expect(resolveImageUri(reference)).toBeUndefined());
});

it('stores a copy of an image under a new name', async () => {
  URL.createObjectURL = () => 'blob:http://localhost/1';
  await files.writeText(`${files.cacheDirectory}picked.png`, 'picture');
  const name = await saveToLocalFile(`${files.cacheDirectory}picked.png`);

  expect(name).toMatch(/^[0-9a-f-]{36}\.jpg$/);
  await expect(checkLocalImage(name)).resolves.toBe(true);
  await expect(checkLocalImage('missing.jpg')).resolves.toBe(false);
});
