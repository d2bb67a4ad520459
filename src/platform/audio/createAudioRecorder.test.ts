import { createAudioRecorder } from './createAudioRecorder';

const mockMicrophone = { stream: {}, getLevel: () => 0.5, close: jest.fn() };
jest.mock('./requestMicrophone', () => ({ requestMicrophone: async () => mockMicrophone }));
jest.mock('../files', () => ({ files: { cacheDirectory: 'cache/', copy: async () => undefined } }));

/** As in browsers, the recorded sound arrives some time after the call of `stop`. */
class FakeMediaRecorder extends EventTarget {
  static isTypeSupported = () => true;
  state = 'inactive';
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
