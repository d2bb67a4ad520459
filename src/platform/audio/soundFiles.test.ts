/*
 * Checks how URLs and stored names become storage paths, and when `downloadSound` fetches a sound
 * that is already on the device. The download cases replace `getInfo`, `download` and `fetch`, so
 * they need neither a disk nor a network.
 */
import { files } from '../files';
import { settings } from '../settings';
import { downloadSound } from './soundFiles';
import { getSoundPath, getSpeechPath } from './soundPaths';

test.each([
  [`${settings.mediaUrl}tascal/tts/a.wav`, 'tascal/tts/a.wav'],
  // The slash after `mediaUrl` is not part of the path.
  [`${settings.mediaUrl}/tascal/tts/a.wav`, 'tascal/tts/a.wav'],
  // A proxy has added the prefix "storage/" to the path.
  ['http://inside:8080/storage/tascal/tts/a.wav', 'tascal/tts/a.wav'],
  ['file:///documents/a.m4a', 'documents/a.m4a'],
  ['a.wav', ''],
])('the storage path of %s is "%s"', (address, path) => expect(getSoundPath(address)).toBe(path));

test.each([
  ['a.wav', 'tascal/tts/a.wav'],
  ['tascal/tts/a.wav', 'tascal/tts/a.wav'],
  ['storage/tascal/tts/a.wav', 'tascal/tts/a.wav'],
])('the voice message %s is stored under %s', (path, storagePath) =>
  expect(getSpeechPath(path)).toBe(storagePath),
);

// Each row holds the local size, the size on the server and the expected number of downloads. With
// 3 against 9, the file is fetched again. Without a server size, `fetch` rejects and the local
// file is used.
test.each([
  ['not downloaded again', 9, 9, 0],
  ['downloaded again if an older build has left an incomplete file', 3, 9, 1],
  ['used without a check while offline', 3, undefined, 0],
])('a sound on the device is %s', async (_, size, length, downloads) => {
  jest.spyOn(files, 'getInfo').mockResolvedValue({ exists: true, size });
  const download = jest.spyOn(files, 'download').mockResolvedValue({ status: 200 });
  // Spying again returns the same mock, so calls from earlier rows would otherwise be counted too.
  download.mockClear();
  globalThis.fetch = async () => {
    if (!length) throw new TypeError('Failed to fetch');
    return { ok: true, headers: new Map([['content-length', String(length)]]) } as never;
  };
  expect(await downloadSound('tascal/tts/a.wav')).toBe(`${files.documentsDirectory}a.wav`);
  expect(download).toHaveBeenCalledTimes(downloads);
});
