import type { MicrophoneOptions } from './deviceTypes';
import { listenToMicrophone } from './listenToMicrophone';
import { VoiceSender } from './VoiceSender';

jest.mock('./listenToMicrophone', () => ({ listenToMicrophone: jest.fn() }));

/**
 * Returns what the server receives when the microphone records `sound`. Each character stands for a
 * tenth of a second: "w" for a loud sound, "r" for the role's voice on the loudspeaker, and "m" for
 * a muted user.
 */
async function sendSound(sound: string, role: string, muted = ''): Promise<string> {
  let received = '';
  let time = 0;
  let microphone: MicrophoneOptions | undefined;
  jest.mocked(listenToMicrophone).mockImplementation(async (options) => {
    microphone = options;
  });
  const voice = new VoiceSender({
    isMuted: () => muted[time] === 'm',
    isEchoing: () => role[time] === 'r',
    send: (frame) => (received += frame[800] ? 'w' : '.'),
    onLost: () => undefined,
  });
  await voice.open();
  for (; time < sound.length; time += 1) {
    microphone!.onSound(new Float32Array(1600).fill(sound[time] === 'w' ? 0.2 : 0), 16_000);
  }
  return received;
}

it.each([
  [
    'drops the echo of the role',
    '......wwwwwwwww....',
    '......rrrrrrrrr....',
    '...................',
  ],
  [
    'drops the echo of two sentences',
    '......wwwww.www....',
    '......rrrr..rrr....',
    '...................',
  ],
  [
    'sends a user who already speaks when the role begins',
    '......wwwwwww.www..',
    '.........rrrrrrrr..',
    '......wwwwwww......',
  ],
  [
    'sends a user who speaks after the role',
    '......wwwww...wwww.',
    '......rrrrr........',
    '..............wwww.',
  ],
  [
    'drops a user who was muted when the role began',
    '......wwwwwwwwwww..',
    '.........rrrrrrrr..',
    '...................',
    'mmmmmmmmmmmm',
  ],
])('while the loudspeaker is on, %s', async (_, sound, role, received, muted = '') => {
  expect(await sendSound(sound, role, muted)).toBe(received);
});
