import { listenToMicrophone } from './listenToMicrophone';

class FakeAudioContext {
  static openCount = 0;
  static latest: FakeAudioContext;
  audioWorklet = { addModule: async () => undefined };
  state = 'running';
  onstatechange = (): void => undefined;
  constructor() {
    FakeAudioContext.openCount += 1;
    FakeAudioContext.latest = this;
  }
  changeState(state: string): void {
    this.state = state;
    this.onstatechange();
  }
  async resume(): Promise<void> {
    this.changeState('running');
  }
  createMediaStreamSource() {
    return { context: this, connect: () => undefined };
  }
  async close(): Promise<void> {
    this.state = 'closed';
    FakeAudioContext.openCount -= 1;
  }
}

const port: { onmessage?: (event: object) => void } = {};

/** Makes `getUserMedia` return a microphone with the given track. */
function mockMicrophone(track: object) {
  const stream = { getTracks: () => [track], getAudioTracks: () => [track] };
  const getUserMedia = jest.fn(async () => stream);
  Object.defineProperty(navigator, 'mediaDevices', { value: { getUserMedia }, configurable: true });
  return getUserMedia;
}

beforeAll(() => {
  Object.assign(globalThis, {
    AudioContext: FakeAudioContext,
    AudioWorkletNode: class {
      port = port;
    },
  });
  Object.assign(URL, { createObjectURL: () => 'blob:worklet', revokeObjectURL: () => undefined });
});

it.each([
  ['immediately', 'ended'],
  ['after a moment', 'live'],
])('gives up if each new microphone ends %s', async (_, readyState) => {
  const getUserMedia = mockMicrophone({
    readyState,
    stop: jest.fn(),
    addEventListener(_type: string, onEnded: () => void) {
      if (readyState === 'ended') return;
      // Simulate a microphone that sends silence for a moment, and then ends.
      port.onmessage?.({ data: new Float32Array(1600) });
      setTimeout(onEnded);
    },
  });

  await new Promise<void>((onLost, reject) => {
    const { signal } = new AbortController();
    listenToMicrophone({ signal, onSound: jest.fn(), onLost }).catch(reject);
  });
  expect(getUserMedia).toHaveBeenCalledTimes(5);
  expect(FakeAudioContext.openCount).toBe(0);
});

it('continues to listen after a phone call has interrupted the sound of the page', async () => {
  mockMicrophone(Object.assign(new EventTarget(), { readyState: 'live', stop: jest.fn() }));
  const call = new AbortController();
  await listenToMicrophone({ signal: call.signal, onSound: jest.fn(), onLost: jest.fn() });
  FakeAudioContext.latest.changeState('interrupted');
  expect(FakeAudioContext.latest.state).toBe('running');
  call.abort();
});

it('closes the microphone without reporting a loss if the call ends while it is replaced', async () => {
  const track = Object.assign(new EventTarget(), { readyState: 'live', stop: jest.fn() });
  const getUserMedia = mockMicrophone(track);
  const call = new AbortController();
  const onLost = jest.fn();
  await listenToMicrophone({ signal: call.signal, onSound: jest.fn(), onLost });
  getUserMedia.mockImplementationOnce(async () => {
    call.abort();
    throw new Error('The call has ended');
  });
  track.dispatchEvent(new Event('ended'));
  await new Promise((resolve) => setTimeout(resolve));
  expect([getUserMedia.mock.calls.length, track.stop.mock.calls.length]).toEqual([2, 1]);
  expect(onLost).not.toHaveBeenCalled();
  expect(FakeAudioContext.openCount).toBe(0);
});
