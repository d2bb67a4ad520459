import { settings } from '../settings';
import { getAudioPathname, getTtsPathName } from './soundFiles';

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
