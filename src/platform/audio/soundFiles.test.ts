import { files } from '../files';
import { settings } from '../settings';
import { downloadFile, getAudioPathname, getTtsPathName } from './soundFiles';

test.each([
  [`${settings.mediaUrl}tascal/tts/a.wav`, 'tascal/tts/a.wav'],
  // A proxy in front of the storage gives it another address than it knows of itself.
  ['http://inside:8080/storage/tascal/tts/a.wav', 'tascal/tts/a.wav'],
  ['file:///documents/a.m4a', 'documents/a.m4a'],
  ['a.wav', ''],
])('the storage knows %s as "%s"', (address, path) => expect(getAudioPathname(address)).toBe(path));

test.each([
  ['a.wav', 'tascal/tts/a.wav'],
  ['tascal/tts/a.wav', 'tascal/tts/a.wav'],
  ['storage/tascal/tts/a.wav', 'tascal/tts/a.wav'],
])('what roles say is found by %s', (path, found) => expect(getTtsPathName(path)).toBe(found));

test.each([
  ['not fetched when it is there', 9, 9, 0],
  ['fetched anew when an older build has left a piece of it', 3, 9, 1],
  ['taken as it is without a network', 3, undefined, 0],
])('a sound is %s', async (_, size, length, downloads) => {
  jest.spyOn(files, 'getInfo').mockResolvedValue({ exists: true, size });
  const download = jest.spyOn(files, 'download').mockResolvedValue({ status: 200 });
  download.mockClear();
  globalThis.fetch = async () => {
    if (!length) throw new TypeError('Failed to fetch');
    return { ok: true, headers: new Map([['content-length', String(length)]]) } as never;
  };
  expect(await downloadFile('tascal/tts/a.wav')).toBe(`${files.documentsDirectory}a.wav`);
  expect(download).toHaveBeenCalledTimes(downloads);
});
