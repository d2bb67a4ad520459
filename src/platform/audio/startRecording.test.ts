/*
 * Tests the browser recorder with a fake `MediaRecorder` and a fake microphone. The stream's
 * single track calls `closeMicrophone` when it is stopped, so one call means that the microphone
 * was closed exactly once. The globals are installed again before each test, which also removes a
 * `BrokenRecorder` left by an earlier one.
 */
import { startRecording } from './startRecording';

jest.mock('../files', () => ({ files: { cacheDirectory: 'cache/', copy: async () => undefined } }));

const closeMicrophone = jest.fn();
const getUserMedia = jest.fn();
const recorders: FakeMediaRecorder[] = [];

/** As in browsers, the recorded sound arrives some time after `stop` is called. */
class FakeMediaRecorder extends EventTarget {
  static isTypeSupported = () => true;
  state = 'inactive';
  constructor() {
    super();
    recorders.push(this);
  }
  start(): void {
    this.state = 'recording';
  }
  stop(): void {
    this.state = 'inactive';
    // The data arrives before the "stop" event, so code that waits for "stop" has the whole sound.
    setTimeout(() => {
      this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob(['sound']) }));
      this.dispatchEvent(new Event('stop'));
    });
  }
}

beforeEach(() => {
  closeMicrophone.mockClear();
  getUserMedia.mockResolvedValue({ getTracks: () => [{ stop: closeMicrophone }] });
  Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia }, configurable: true });
  Object.assign(globalThis, { MediaRecorder: FakeMediaRecorder });
  Object.assign(URL, { createObjectURL: () => 'blob:sound', revokeObjectURL: () => undefined });
});

const { signal } = new AbortController();

it('measures the duration even if the clock is set back, and closes the microphone', async () => {
  const recording = await startRecording(signal);
  await new Promise((resolve) => setTimeout(resolve, 20));
  // The clock now reads 0, so a duration based on `Date.now()` would be negative.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(0);
  const result = await recording?.stop();
  clock.mockRestore();
  expect(result).toEqual({
    uri: expect.stringMatching(/^cache\/recording-.*\.m4a$/),
    duration: expect.any(Number),
  });
  expect(result?.duration).toBeGreaterThan(0);
  expect(closeMicrophone).toHaveBeenCalledTimes(1);
});

it('ends a recording that the browser has already ended, for example without a microphone', async () => {
  const recording = await startRecording(signal);
  // The state becomes inactive at once, so `stopRecorder` does not wait. No data has arrived yet,
  // so nothing is saved, but the microphone must still be closed.
  recorders.at(-1)!.stop();
  await recording?.stop();
  expect(closeMicrophone).toHaveBeenCalledTimes(1);
});

it('closes the microphone if the browser cannot record from it', async () => {
  class BrokenRecorder {
    static isTypeSupported = () => true;
    constructor() {
      // Thrown when the microphone is already open, so `startRecording` must close it before it
      // rejects.
      throw new DOMException('The stream has ended', 'NotSupportedError');
    }
  }
  Object.assign(globalThis, { MediaRecorder: BrokenRecorder });
  await expect(startRecording(signal)).rejects.toThrow('The stream has ended');
  expect(closeMicrophone).toHaveBeenCalledTimes(1);
});

it('closes a microphone that opens after the recording was cancelled', async () => {
  const controller = new AbortController();
  const starting = startRecording(controller.signal);
  // `getUserMedia` has been called but has not resolved yet, so the signal is already aborted when
  // the stream arrives.
  controller.abort();
  expect(await starting).toBeUndefined();
  expect(closeMicrophone).toHaveBeenCalledTimes(1);
});
