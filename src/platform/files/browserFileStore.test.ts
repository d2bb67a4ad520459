import { browserFileStore as files } from './browserFileStore';

const PATH = `${files.documentsDirectory}notes.txt`;

let urlCount = 0;
beforeEach(() => {
  URL.createObjectURL = () => `blob:http://localhost/${(urlCount += 1)}`;
  URL.revokeObjectURL = jest.fn();
});

test('a stored file can be read, moved and deleted by the URL that images load', async () => {
  await files.writeText(PATH, 'first');
  const url = files.toLoadableUri(PATH);
  expect(url).toBe(`blob:http://localhost/1#${PATH}`);
  expect(files.toLoadableUri(PATH)).toBe(url);
  expect(await files.readText(url)).toBe('first');

  const target = `${files.cacheDirectory}moved.txt`;
  await files.move(url, target);
  expect(URL.revokeObjectURL).toHaveBeenCalledWith('blob:http://localhost/1');
  expect(await files.getInfo(PATH)).toEqual({ exists: false });
  expect(await files.readText(target)).toBe('first');

  await files.delete(files.toLoadableUri(target));
  expect(await files.getInfo(target)).toEqual({ exists: false });
  await expect(files.delete(target)).rejects.toThrow('File not found');
});

test('a file that is written again gets a new URL', async () => {
  await files.writeText(PATH, 'old');
  const oldUrl = files.toLoadableUri(PATH);
  await files.writeText(PATH, 'new');
  expect(files.toLoadableUri(PATH)).not.toBe(oldUrl);
  expect(await files.readText(oldUrl)).toBe('new');
  await expect(files.writeText('https://example.com/a.txt', '')).rejects.toThrow('Not a path');
});

test('a download reports each part that arrives, and stores all parts', async () => {
  const parts = ['one, ', 'two'].map((text) => Uint8Array.from(Buffer.from(text)));
  const read = async () => ({ done: parts.length === 0, value: parts.shift() });
  const response = { ok: true, status: 200, body: { getReader: () => ({ read }) } };
  globalThis.fetch = jest.fn(async () => response as unknown as Response);
  const onProgress = jest.fn();
  await expect(files.download('https://a.b/c', PATH, onProgress)).resolves.toEqual({ status: 200 });
  expect(await files.readText(PATH)).toBe('one, two');
  expect(onProgress).toHaveBeenCalledTimes(2);
});
