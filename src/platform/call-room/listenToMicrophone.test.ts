import { listenToMicrophone } from './listenToMicrophone';

class FakeAudioContext {
  static openCount = 0;
  audioWorklet = { addModule: async () => undefined };
  state = 'running';
  constructor() {
    FakeAudioContext.openCount += 1;
  }
  createMediaStreamSource() {
    return { context: this, connect: () => undefined };
  }
  async close(): Promise<void> {
    this.state = 'closed';
    FakeAudioContext.openCount -= 1;
  }
}

it.each([
  ['immediately', 'ended'],
  ['after a moment', 'live'],
])('gives up if each new microphone ends %s', async (_, readyState) => {
  const port: { onmessage?: (event: object) => void } = {};
  const track = {
    readyState,
    stop: jest.fn(),
    addEventListener(_type: string, onEnded: () => void) {
      if (readyState === 'ended') return;
      // Simulate a microphone that sends silence for a moment, and then ends.
      port.onmessage?.({ data: new Float32Array(1600) });
      setTimeout(onEnded);
    },
  };
  const stream = { getTracks: () => [track], getAudioTracks: () => [track] };
  const getUserMedia = jest.fn(async () => stream);
  Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia }, configurable: true });
  Object.assign(globalThis, {
    AudioContext: FakeAudioContext,
    AudioWorkletNode: class {
      port = port;
    },
  });
  Object.assign(URL, { createObjectURL: () => 'blob:worklet', revokeObjectURL: () => undefined });

  await new Promise<void>((onLost, reject) => {
    const { signal } = new AbortController();
    listenToMicrophone({ signal, onSound: jest.fn(), onLost }).catch(reject);
  });
  expect(getUserMedia).toHaveBeenCalledTimes(5);
  expect(FakeAudioContext.openCount).toBe(0);
});
