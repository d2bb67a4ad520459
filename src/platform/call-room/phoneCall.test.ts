import { endAudioMode, setAudioMode } from '../audio/device';
import { alive, fakeExpoAudio, FakeStream, heard, microphone } from '../audio/testing';
import { createSoundOutput } from './createSoundOutput.native';
import { createSoundRoute } from './createSoundRoute.native';
import * as earpiece from './earpiece';
import { listenToMicrophone } from './listenToMicrophone.native';
import { SpeechQueue } from './SpeechQueue';

jest.mock('expo-audio', () => jest.requireActual('../audio/testing').fakeExpoAudio);
jest.mock('../audio/device', () => jest.requireActual('../audio/device.native'));
jest.mock('./earpiece', () => ({ __esModule: true, hasEarpiece: true }));
jest.mock('./nativeCallSound', () => {
  const { FakeStream: Microphone, microphone: own } = jest.requireActual('../audio/testing');
  const isPhoneInCall = () => own.isTaken;
  const route = {
    hasHeadphones: () => false,
    setLoudspeaker: async () => {},
    addListener: () => {},
  };
  return { nativeCallSound: { Microphone, isPhoneInCall, ...route } };
});

beforeEach(() => {
  jest.useFakeTimers();
  alive.players.clear();
  Object.assign(microphone, { openings: 0, isTaken: false });
});
afterEach(() => jest.useRealTimers());
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);

test('a role says a hundred sentences, and none is kept', async () => {
  const played: string[] = [];
  const queue = new SpeechQueue(createSoundOutput(), (id) => played.push(id));
  for (let i = 0; i < 100; i++) {
    queue.say(`${i}`, `${i}`);
    await pass(20);
    expect(heard()).toEqual([`${i}`]);
    [...alive.players][0]?.finish();
    await pass(0);
  }
  expect(played).toHaveLength(100);
  queue.say('a', 'a');
  queue.say('b', 'b');
  queue.hush();
  expect(alive.players.size).toBe(0);
});

test('a microphone that falls silent is opened anew', async () => {
  const [end, onSound, onLost] = [new AbortController(), jest.fn(), jest.fn()];
  await listenToMicrophone({ signal: end.signal, onSound, onLost });
  const talk = async (seconds: number) => {
    for (let i = 0; i < seconds * 10; i++) {
      microphone.speak();
      await pass(100);
    }
  };
  await talk(10);
  expect(microphone.openings).toBe(1);

  // A phone call of half a minute.
  microphone.isTaken = true;
  await pass(30_000);
  microphone.isTaken = false;
  while (microphone.openings < 2) await pass(100);
  onSound.mockClear();
  await talk(10);
  expect(microphone.openings).toBe(2);
  expect(onSound).toHaveBeenCalledTimes(100);
  expect(onLost).not.toHaveBeenCalled();

  microphone.isTaken = true;
  await pass(120_000);
  expect(onLost).toHaveBeenCalledTimes(1);
  end.abort();
  await pass(10_000);
  expect(microphone.openings).toBe(2);
});

test('who is heard for no more than a moment after each opening learns of it', async () => {
  const onLost = jest.fn();
  const { signal } = new AbortController();
  await listenToMicrophone({ signal, onSound: jest.fn(), onLost });
  for (let openings = 0; openings < microphone.openings; await pass(3000)) {
    openings = microphone.openings;
    microphone.speak();
  }
  expect(microphone.openings).toBe(3);
  expect(onLost).toHaveBeenCalledTimes(1);
});

test('none of the microphones that take long to open is left open', async () => {
  const { prototype } = FakeStream;
  const release = jest.spyOn(prototype, 'release');
  const end = new AbortController();
  await listenToMicrophone({ signal: end.signal, onSound: jest.fn(), onLost: jest.fn() });
  const start = jest.spyOn(prototype, 'start');
  start.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 8000)));
  await pass(30_000);
  end.abort();
  await pass(10_000);
  expect(start.mock.calls.length).toBeGreaterThan(1);
  expect(release).toHaveBeenCalledTimes(1 + start.mock.calls.length);
  start.mockRestore();
});

test('what the role says goes on after an alarm', async () => {
  const ended = jest.fn();
  void createSoundOutput().load('a').play().then(ended);
  await pass(2000);
  const [player] = alive.players;
  player?.pause();
  expect(heard()).toEqual([]);
  await pass(1000);
  expect(heard()).toEqual(['a']);
  player?.finish();
  await pass(0);
  expect(ended).toHaveBeenCalled();
});

test('the role does not speak into a phone call', async () => {
  void createSoundOutput().load('a').play();
  await pass(2000);
  microphone.isTaken = true;
  [...alive.players][0]?.pause();
  void createSoundOutput().load('b').play();
  await pass(5000);
  expect(heard()).toEqual([]);
  microphone.isTaken = false;
  await pass(1000);
  expect(heard()).toEqual(['a', 'b']);
});

const getMode = () => fakeExpoAudio.setAudioModeAsync.mock.lastCall?.[0];

test('a voice message that is played or recorded beside a call leaves its sound alone', async () => {
  const route = createSoundRoute();
  await route.lead(false);
  await setAudioMode('recording');
  await endAudioMode('recording');
  await setAudioMode('playback');
  expect(getMode()).toMatchObject({ shouldRouteThroughEarpiece: true });
  route.end();
  expect(getMode()).toMatchObject({ shouldRouteThroughEarpiece: false, allowsRecording: false });
});

test('a sound that begins beside a recording does not end it', async () => {
  await setAudioMode('recording');
  await setAudioMode('playback');
  expect(getMode()).toMatchObject({ allowsRecording: true });
  await endAudioMode('recording');
  expect(getMode()).toMatchObject({ allowsRecording: false });
});

test('a call on a tablet is for somebody away from it', async () => {
  const device = jest.replaceProperty(earpiece, 'hasEarpiece', false);
  const route = createSoundRoute();
  await route.lead(false);
  expect(getMode()).toMatchObject({ shouldRouteThroughEarpiece: false });
  route.end();
  device.restore();
});
