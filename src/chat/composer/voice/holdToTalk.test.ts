/*
 * Tests HoldToTalkRecorder as the button drives it: presses, moves, releases and disposal go in,
 * and calls to the listener and the mocked platform come out. Time is simulated twice: fake timers
 * drive the waits, while the shared variable `duration` sets the length that the fake recording
 * reports. `talkFor` combines both to reach a given length quickly.
 */
import {
  deviceMicrophone,
  setAudioMode,
  startRecording,
  voicePlaybackChannel,
} from '@/platform/audio';
import { files } from '@/platform/files';
import { HoldToTalkRecorder, type HoldToTalkState } from './HoldToTalkRecorder';

jest.mock('@/core/diagnostics', () => ({ logger: { error: jest.fn() } }));
jest.mock('@/ui/kit', () => ({ openSettingAlert: jest.fn() }));
jest.mock('@/platform/audio', () => ({
  deviceMicrophone: { isAllowed: jest.fn(async () => true), requestPermission: jest.fn() },
  setAudioMode: jest.fn(async () => undefined),
  // Ends in the same mock as `setAudioMode`, so the last call of that one mock tells the current
  // mode.
  endAudioMode: async () => jest.requireMock('@/platform/audio').setAudioMode('playback'),
  startRecording: jest.fn(),
  voicePlaybackChannel: { stopAll: jest.fn() },
}));
jest.mock('@/platform/files', () => ({
  files: {
    documentsDirectory: 'file:///documents/',
    copy: jest.fn(async () => undefined),
    delete: jest.fn(async () => undefined),
    getInfo: jest.fn(),
  },
}));

/** The duration of the simulated recording, in milliseconds. */
let duration: number;
const stopRecording = jest.fn(async () => ({ uri: 'file:///cache/a.aac', duration }));
const start = jest.mocked(startRecording);

const listener = {
  onChange: jest.fn<void, [HoldToTalkState]>(),
  onSend: jest.fn(),
  onTooShort: jest.fn(),
  onFailure: jest.fn(),
};
let talk: HoldToTalkRecorder;

beforeEach(() => {
  jest.useFakeTimers();
  // This forgets calls but keeps implementations, so the file size that a test overrides has to be
  // set again below.
  jest.clearAllMocks();
  duration = 0;
  start.mockImplementation(async () => ({ getDuration: () => duration, stop: stopRecording }));
  jest.mocked(files.getInfo).mockResolvedValue({ exists: true, size: 20_000 });
  talk = new HoldToTalkRecorder(listener);
});
afterEach(() => jest.useRealTimers());

/**
 * Also runs pending promise callbacks, so `wait(0)` lets a release finish its asynchronous steps
 * while the clock stands still.
 */
const wait = (ms: number) => jest.advanceTimersByTimeAsync(ms);

/** Starts a recording that seems to be `ms` long, without waiting that long. */
async function talkFor(ms: number) {
  talk.press();
  await wait(500);
  // Changed only after 500 ms, when the recording is running. The next 100 ms let the recorder
  // notice the new length.
  duration = ms;
  await wait(100);
}

it('sends the recording when the button is released', async () => {
  await talkFor(4200);
  expect(voicePlaybackChannel.stopAll).toHaveBeenCalled();
  talk.release();
  await wait(0);
  const url = expect.stringMatching(/^file:\/\/\/documents\/user-voice-[0-9a-f-]{36}\.aac$/);
  // 4200 ms rounds up to 5 seconds, and the stored copy keeps the extension of the cached file.
  expect(listener.onSend.mock.calls).toEqual([
    [{ type: 'user_voice', url, completion: '', duration: 5 }],
  ]);
});

test.each([
  ['a short press', async () => talk.press(), 0],
  [
    'a release before the recording has started',
    async () => {
      talk.press();
      await wait(350);
    },
    0,
  ],
  ['a recording that is too short', () => talkFor(1200), 1],
  [
    'a finger that has moved up',
    async () => {
      await talkFor(5000);
      // Negative is up. At -81 the release cancels, while the next test returns to -80 and still
      // sends.
      talk.move(-81);
    },
    0,
  ],
])('%s sends nothing', async (_, act, tooShortCount) => {
  await act();
  talk.release();
  await wait(1000);
  expect(listener.onSend).not.toHaveBeenCalled();
  expect(listener.onTooShort).toHaveBeenCalledTimes(tooShortCount);
  // Compared with the number of starts, because some cases may end before a recording starts.
  // Whatever was started must be stopped.
  expect(stopRecording).toHaveBeenCalledTimes(start.mock.calls.length);
});

it('sends the recording after one minute, also if the finger has moved up and down again', async () => {
  await talkFor(5000);
  talk.move(-200);
  talk.move(-80);
  duration = 59_000;
  await wait(100);
  expect(listener.onSend).not.toHaveBeenCalled();
  duration = 59_100;
  await wait(100);
  talk.release();
  await wait(0);
  // 59,100 ms rounds up to 60 seconds, and the single call shows that the late release sends no
  // second message.
  expect(listener.onSend.mock.calls).toEqual([[expect.objectContaining({ duration: 60 })]]);
});

test.each([50, 4 * 1024 * 1024])('deletes a recording of %i bytes', async (size) => {
  jest.mocked(files.getInfo).mockResolvedValue({ exists: true, size });
  await talkFor(3000);
  talk.release();
  await wait(0);
  expect(listener.onFailure).toHaveBeenCalledWith('语音消息录制失败，请重试');
  expect(listener.onSend).not.toHaveBeenCalled();
  // The cached original is deleted first, so the last deletion must be the rejected copy.
  const deleted = jest.mocked(files.delete).mock.calls.map(([uri]) => uri);
  expect(deleted.at(-1)).toMatch(/documents\/user-voice/);
});

it('records nothing without permission', async () => {
  jest.mocked(deviceMicrophone.isAllowed).mockResolvedValueOnce(false);
  jest.mocked(deviceMicrophone.requestPermission).mockResolvedValueOnce(false);
  // Created after the refusals are set up, because the recorder from `beforeEach` was created
  // while the mock still granted access.
  talk = new HoldToTalkRecorder(listener);
  await talkFor(0);
  expect(start).not.toHaveBeenCalled();
});

it('reports a failed start, unless the button has disappeared meanwhile', async () => {
  const fail = async () => {
    await wait(100);
    throw new Error('The microphone is busy');
  };
  start.mockImplementationOnce(fail);
  await talkFor(0);
  await wait(100);
  expect(listener.onFailure).toHaveBeenCalledTimes(1);
  talk.release();

  start.mockImplementationOnce(fail);
  talk.press();
  // The start is under way by now, but its failure arrives only after `dispose()`, so the count
  // below stays at 1.
  await wait(450);
  talk.dispose();
  await wait(100);
  expect(listener.onFailure).toHaveBeenCalledTimes(1);
});

it('uses the recording mode of the phone only during recordings', async () => {
  const getMode = () => jest.mocked(setAudioMode).mock.lastCall?.[0];
  await talkFor(4200);
  expect(getMode()).toBe('recording');
  // The recorder is still stopping when the user starts the next recording.
  stopRecording.mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 1000));
    return { uri: 'file:///cache/a.aac', duration: 4200 };
  });
  talk.release();
  // This takes 600 ms, so the first recorder, which needs 1000 ms to stop, finishes during the
  // second recording and must not switch the mode to "playback".
  await talkFor(3000);
  await wait(1000);
  expect(getMode()).toBe('recording');
  talk.release();
  await wait(0);
  expect(getMode()).toBe('playback');
  expect(listener.onSend).toHaveBeenCalledTimes(2);

  // If the screen closes during a recording, the audio mode must change back to "playback".
  await talkFor(3000);
  talk.dispose();
  await wait(0);
  expect(getMode()).toBe('playback');
});
