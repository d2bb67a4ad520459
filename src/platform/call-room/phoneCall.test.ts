import { endAudioMode, setAudioMode } from '../audio/device';
import { callAudioNativeModule } from '../audio/callAudioNativeModule';
import {
  fakeAudioInstances,
  fakeExpoAudio,
  fakeMicrophone,
  FakeMicrophoneStream,
  getPlayingSounds,
} from '../audio/testing';
import { createSoundOutput } from './createSoundOutput.native';
import { createAudioOutputSelector } from './createAudioOutputSelector.android';
import { createAudioOutputSelector as createIphoneAudioOutputSelector } from './createAudioOutputSelector.ios';
import * as earpiece from './earpiece';
import { listenToMicrophone } from './listenToMicrophone.native';
import { SpeechQueue } from './SpeechQueue';

jest.mock('expo-audio', () => jest.requireActual('../audio/testing').fakeExpoAudio);
jest.mock('../audio/device', () => jest.requireActual('../audio/device.native'));
jest.mock('./earpiece', () => ({ __esModule: true, hasEarpiece: true }));
jest.mock('../audio/callAudioNativeModule', () => {
  const { FakeMicrophoneStream: Microphone, fakeMicrophone } =
    jest.requireActual('../audio/testing');
  const isPhoneInCall = () => fakeMicrophone.isTaken;
  const route = {
    hasHeadphones: () => false,
    setLoudspeaker: async () => {},
    addListener: () => {},
  };
  return { callAudioNativeModule: { Microphone, isPhoneInCall, ...route } };
});

beforeEach(() => {
  jest.useFakeTimers();
  fakeAudioInstances.players.clear();
  Object.assign(fakeMicrophone, { openCount: 0, isTaken: false });
});
afterEach(() => jest.useRealTimers());
const advanceTime = (ms: number) => jest.advanceTimersByTimeAsync(ms);

test('a hundred sentences play one after the other, and each player is released', async () => {
  const played: string[] = [];
  const queue = new SpeechQueue(createSoundOutput(), (id) => played.push(id));
  for (let i = 0; i < 100; i++) {
    queue.add(`${i}`, `${i}`);
    await advanceTime(20);
    expect(getPlayingSounds()).toEqual([`${i}`]);
    [...fakeAudioInstances.players][0]?.finish();
    await advanceTime(0);
  }
  expect(played).toHaveLength(100);
  queue.add('a', 'a');
  queue.add('b', 'b');
  queue.clear();
  expect(fakeAudioInstances.players.size).toBe(0);
});

test('a microphone is restarted when its sound stops', async () => {
  const controller = new AbortController();
  const onSound = jest.fn();
  const onLost = jest.fn();
  await listenToMicrophone({ signal: controller.signal, onSound, onLost });
  const speakFor = async (seconds: number) => {
    for (let i = 0; i < seconds * 10; i++) {
      fakeMicrophone.speak();
      await advanceTime(100);
    }
  };
  await speakFor(10);
  expect(fakeMicrophone.openCount).toBe(1);

  // Simulate a phone call that uses the microphone for 30 seconds.
  fakeMicrophone.isTaken = true;
  await advanceTime(30_000);
  fakeMicrophone.isTaken = false;
  while (fakeMicrophone.openCount < 2) await advanceTime(100);
  onSound.mockClear();
  await speakFor(10);
  expect(fakeMicrophone.openCount).toBe(2);
  expect(onSound).toHaveBeenCalledTimes(100);
  expect(onLost).not.toHaveBeenCalled();

  fakeMicrophone.isTaken = true;
  await advanceTime(120_000);
  expect(onLost).toHaveBeenCalledTimes(1);
  controller.abort();
  await advanceTime(10_000);
  expect(fakeMicrophone.openCount).toBe(2);
});

test('a microphone that breaks soon after each restart is reported as lost', async () => {
  const onLost = jest.fn();
  const { signal } = new AbortController();
  await listenToMicrophone({ signal, onSound: jest.fn(), onLost });
  for (let openings = 0; openings < fakeMicrophone.openCount; await advanceTime(3000)) {
    openings = fakeMicrophone.openCount;
    fakeMicrophone.speak();
  }
  expect(fakeMicrophone.openCount).toBe(3);
  expect(onLost).toHaveBeenCalledTimes(1);
});

test('microphones that start slowly are all released', async () => {
  const { prototype } = FakeMicrophoneStream;
  const release = jest.spyOn(prototype, 'release');
  const controller = new AbortController();
  await listenToMicrophone({ signal: controller.signal, onSound: jest.fn(), onLost: jest.fn() });
  const start = jest.spyOn(prototype, 'start');
  start.mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 8000)));
  await advanceTime(30_000);
  controller.abort();
  await advanceTime(10_000);
  expect(start.mock.calls.length).toBeGreaterThan(1);
  expect(release).toHaveBeenCalledTimes(1 + start.mock.calls.length);
  start.mockRestore();
});

test('the role continues to speak after an alarm', async () => {
  const onEnd = jest.fn();
  void createSoundOutput().load('a').play().then(onEnd);
  await advanceTime(2000);
  const [player] = fakeAudioInstances.players;
  player?.pause();
  expect(getPlayingSounds()).toEqual([]);
  await advanceTime(1000);
  expect(getPlayingSounds()).toEqual(['a']);
  player?.finish();
  await advanceTime(0);
  expect(onEnd).toHaveBeenCalled();
});

test('the role is silent during a phone call', async () => {
  void createSoundOutput().load('a').play();
  await advanceTime(2000);
  fakeMicrophone.isTaken = true;
  [...fakeAudioInstances.players][0]?.pause();
  void createSoundOutput().load('b').play();
  await advanceTime(5000);
  expect(getPlayingSounds()).toEqual([]);
  fakeMicrophone.isTaken = false;
  await advanceTime(1000);
  expect(getPlayingSounds()).toEqual(['a', 'b']);
});

const getMode = () => fakeExpoAudio.setAudioModeAsync.mock.lastCall?.[0];

test('playing or recording a voice message does not change the sound mode of a call', async () => {
  const route = createAudioOutputSelector();
  await route.setLoudspeaker(false);
  await setAudioMode('recording');
  await endAudioMode('recording');
  await setAudioMode('playback');
  expect(getMode()).toMatchObject({ shouldRouteThroughEarpiece: true });
  route.release();
  expect(getMode()).toMatchObject({ shouldRouteThroughEarpiece: false, allowsRecording: false });
});

test('a call that ends while its sound is being prepared leaves the loudspeaker of an iPhone off', async () => {
  const setLoudspeaker = jest.spyOn(callAudioNativeModule!, 'setLoudspeaker');
  const route = createIphoneAudioOutputSelector();
  const switching = route.setLoudspeaker(true);
  route.release();
  await switching;
  expect(setLoudspeaker.mock.calls).toEqual([[false]]);
  setLoudspeaker.mockRestore();
});

test('a sound that starts during a recording does not end the recording', async () => {
  await setAudioMode('recording');
  await setAudioMode('playback');
  expect(getMode()).toMatchObject({ allowsRecording: true });
  await endAudioMode('recording');
  expect(getMode()).toMatchObject({ allowsRecording: false });
});

test('calls on a tablet use the loudspeaker', async () => {
  const device = jest.replaceProperty(earpiece, 'hasEarpiece', false);
  const route = createAudioOutputSelector();
  await route.setLoudspeaker(false);
  expect(getMode()).toMatchObject({ shouldRouteThroughEarpiece: false });
  route.release();
  device.restore();
});
