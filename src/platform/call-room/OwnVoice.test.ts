import type { MicrophoneUse } from './deviceTypes';
import { listenToMicrophone } from './listenToMicrophone';
import { OwnVoice } from './OwnVoice';

jest.mock('./listenToMicrophone', () => ({ listenToMicrophone: jest.fn() }));

/** Each letter is a tenth of a second: "w" of sound in the room, "." of silence. */
async function hear(sound: string, role: string, muted = ''): Promise<string> {
  let [heard, at] = ['', 0];
  let microphone: MicrophoneUse | undefined;
  jest.mocked(listenToMicrophone).mockImplementation(async (use) => void (microphone = use));
  const voice = new OwnVoice({
    isMuted: () => muted[at] === 'm',
    isEchoing: () => role[at] === 'r',
    send: (frame) => (heard += frame[800] ? 'w' : '.'),
    onLost: () => undefined,
  });
  await voice.open();
  for (; at < sound.length; at += 1) {
    microphone!.onSound(new Float32Array(1600).fill(sound[at] === 'w' ? 0.2 : 0), 16_000);
  }
  return heard;
}

it.each([
  ['the role alone', '......wwwwwwwww....', '......rrrrrrrrr....', '...................'],
  ['two of its sentences', '......wwwww.www....', '......rrrr..rrr....', '...................'],
  [
    'who speaks when it begins',
    '......wwwwwww.www..',
    '.........rrrrrrrr..',
    '......wwwwwww......',
  ],
  ['who speaks after it', '......wwwww...wwww.', '......rrrrr........', '..............wwww.'],
  [
    'nobody who is muted until later',
    '......wwwwwwwwwww..',
    '.........rrrrrrrr..',
    '...................',
    'mmmmmmmmmmmm',
  ],
])('on a loudspeaker, the room hears %s', async (_, sound, role, heard, muted = '') => {
  expect(await hear(sound, role, muted)).toBe(heard);
});
