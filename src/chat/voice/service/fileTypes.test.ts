import {
  getAssetExtension,
  isVoiceUploadAssetSupported,
  resolveVoiceAssetMimeType,
  type VoiceFile,
} from './fileTypes';

test.each<[file: Partial<VoiceFile>, type: string | false]>([
  [{ name: 'me.M4A' }, 'audio/mp4'],
  [{ name: 'me.mp3', mimeType: 'application/octet-stream' }, 'audio/mpeg'],
  [{ name: 'me.mp3', mimeType: '' }, 'audio/mpeg'],
  [{ name: 'me', mimeType: 'AUDIO/WAV' }, 'audio/wav'],
  [{ name: 'me.mp4', mimeType: 'video/mp4' }, 'video/mp4'],
  [{ name: 'me.mp4' }, 'audio/mp4'],
  [{ uri: 'file:///cache/me.flac?token=a.b' }, 'audio/flac'],
  [{ name: 'me.wma', mimeType: 'audio/x-ms-wma' }, false],
  [{ name: 'notes.txt', mimeType: 'text/plain' }, false],
  [{ name: 'recording' }, false],
  [{ name: 'constructor' }, false],
])('%j is uploaded as %s', (file, type) => {
  const picked = { uri: 'blob:http://localhost/5d0c', ...file };
  expect(isVoiceUploadAssetSupported(picked) && resolveVoiceAssetMimeType(picked)).toBe(type);
});

test('the extension of a file name without a dot is the whole name', () => {
  expect(getAssetExtension({ name: 'Recording', uri: 'file:///me.mp3' })).toBe('recording');
});
