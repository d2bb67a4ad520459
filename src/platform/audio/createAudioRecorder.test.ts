import { createAudioRecorder } from './createAudioRecorder';

const mockMicrophone = {
  stream: {},
  getLevel: () => 0.5,
  close: jest.fn(),
  open: async (): Promise<void> => undefined,
};
jest.mock('./startMicrophoneStream', () => ({
  async startMicrophoneStream() {
    await mockMicrophone.open();
    return mockMicrophone;
  },
}));
jest.mock('../files', () => ({ files: { cacheDirectory: 'cache/', copy: async () => undefined } }));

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
    setTimeout(() => {
      this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob(['sound']) }));
      this.dispatchEvent(new Event('stop'));
    });
  }
}

beforeEach(() => {
  mockMicrophone.close.mockClear();
  Object.assign(globalThis, { MediaRecorder: FakeMediaRecorder });
  Object.assign(URL, { createObjectURL: () => 'blob:sound', revokeObjectURL: () => undefined });
});

it('returns a recording once, even if it is stopped or released a second time', async () => {
  const recorder = createAudioRecorder();
  await recorder.prepare();
  recorder.start();
  await new Promise((resolve) => setTimeout(resolve, 20));
  const results = [recorder.stop(), recorder.stop()];
  recorder.release();
  expect(await Promise.all(results)).toEqual([
    { uri: expect.stringMatching(/^cache\/recording-.*\.m4a$/), duration: expect.any(Number) },
    undefined,
  ]);
  expect(mockMicrophone.close).toHaveBeenCalledTimes(1);
});

it('measures the duration even if the clock is set back during the recording', async () => {
  const recorder = createAudioRecorder();
  await recorder.prepare();
  recorder.start();
  const clock = jest.spyOn(Date, 'now').mockReturnValue(0);
  const recording = await recorder.stop();
  clock.mockRestore();
  expect(recording?.duration).toBeGreaterThan(0);
});

it('can record again after the browser has ended a recording, for example without a microphone', async () => {
  const recorder = createAudioRecorder();
  await recorder.prepare();
  recorder.start();
  recorders.at(-1)!.stop();
  await recorder.stop();
  expect(recorder.getState().isRecording).toBe(false);
});

it('closes the microphone if the browser cannot record from it', async () => {
  class BrokenRecorder {
    static isTypeSupported = () => true;
    constructor() {
      throw new DOMException('The stream has ended', 'NotSupportedError');
    }
  }
  Object.assign(globalThis, { MediaRecorder: BrokenRecorder });
  await expect(createAudioRecorder().prepare()).rejects.toThrow('The stream has ended');
  expect(mockMicrophone.close).toHaveBeenCalledTimes(1);
});

it('closes a microphone that opens after `stop`, unless another recording needs it', async () => {
  let finishOpening = (): void => undefined;
  jest
    .spyOn(mockMicrophone, 'open')
    .mockImplementation(() => new Promise<void>((resolve) => (finishOpening = resolve)));
  const recorder = createAudioRecorder();
  const prepareAndStop = async () => {
    const preparation = recorder.prepare();
    await new Promise((resolve) => setTimeout(resolve));
    expect(await recorder.stop()).toBeUndefined();
    return { preparation };
  };

  const { preparation } = await prepareAndStop();
  finishOpening();
  await preparation;
  expect(mockMicrophone.close).toHaveBeenCalledTimes(1);
  recorder.start();
  expect(recorder.getState().isRecording).toBe(false);

  await prepareAndStop();
  const nextPreparation = recorder.prepare();
  finishOpening();
  await nextPreparation;
  recorder.start();
  expect(recorder.getState().isRecording).toBe(true);
  expect(mockMicrophone.close).toHaveBeenCalledTimes(1);
  recorder.release();
});
