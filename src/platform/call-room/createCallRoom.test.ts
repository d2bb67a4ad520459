/** @jest-environment node */
import type { AddressInfo } from 'node:net';
import { WebSocket, WebSocketServer } from 'ws';
import { subscribeToConnectionChanges } from '../network';
import { createCallRoom } from './createCallRoom';
import { createSoundOutput } from './createSoundOutput';
import type { MicrophoneOptions } from './deviceTypes';
import { listenToMicrophone } from './listenToMicrophone';
import type { CallRoom, CallRoomListener } from './types';
import type { CallMessageFromApp, CallMessageFromServer } from './protocol';

jest.mock('../network', () => ({ subscribeToConnectionChanges: jest.fn(() => () => undefined) }));
jest.mock('./listenToMicrophone', () => ({
  HAS_ECHO_CANCELLATION: true,
  listenToMicrophone: jest.fn(),
}));
jest.mock('./createSoundOutput', () => ({ createSoundOutput: jest.fn() }));

const PARAMS = { sdkAppId: 1, userId: 'me', userSig: 'secret', roomId: 7 };

let server: WebSocketServer;
let room: CallRoom;
/** What the server has received: messages, and frames (short pieces) of the user's voice. */
let received: CallMessageFromApp[];
let frames: Buffer[];
/** The events that the room's listener has received, with their parameters. */
let events: [string, unknown][];
/** The messages with which the server responds to an `enter` message. */
let greeting: CallMessageFromServer[];
let microphones: MicrophoneOptions[];
let sounds: { url: string; end(error?: Error): void; stop: jest.Mock }[];

/**
 * A WebSocket that, like a browser's, does not throw if an `error` event has no listener. In
 * Node.js, the error would otherwise end the test.
 */
class BrowserSocket extends WebSocket {
  static last?: WebSocket;
  constructor(url: string) {
    super(url);
    BrowserSocket.last = this;
    this.on('error', () => undefined);
  }
}

/** The real clock, because the tests replace the global one. */
const realClock = performance;

/**
 * Waits until the condition is true. The network is real, but the app's clock is fake, and advances
 * by `stepMs` between two checks.
 */
async function waitUntil(condition: () => boolean, stepMs = 0): Promise<void> {
  const timeoutAt = realClock.now() + 3000;
  while (!condition()) {
    if (realClock.now() > timeoutAt) throw new Error(`Timed out: ${condition}`);
    jest.advanceTimersByTime(stepMs);
    await new Promise((resolve) => setImmediate(resolve));
  }
}

const sendFromServer = (message: CallMessageFromServer) =>
  server.clients.forEach((socket) => socket.send(JSON.stringify(message)));
const hasEvent = (name: string) => events.some(([event]) => event === name);
const speak = (level = 0.5) =>
  microphones.at(-1)?.onSound(new Float32Array(1600).fill(level), 16_000);
const getFrameLevels = () => frames.map((frame) => frame.readInt16LE(frame.length - 2));

async function enter(): Promise<void> {
  await room.enterRoom(PARAMS);
  await waitUntil(() => events.at(-1)?.[0] === 'onRemoteUserEnterRoom');
  await room.startLocalAudio();
}

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask'] });
  Object.assign(globalThis, { WebSocket: BrowserSocket });
  [received, frames, events, microphones, sounds] = [[], [], [], [], []];
  greeting = [
    { type: 'entered', received: 0 },
    { type: 'memberEntered', userId: 'agent' },
  ];
  jest
    .mocked(listenToMicrophone)
    .mockImplementation(async (options) => void microphones.push(options));
  jest.mocked(createSoundOutput).mockReturnValue({
    load(url) {
      let end = (_error?: Error) => {};
      const ending = new Promise<void>((resolve, reject) => {
        end = (error) => (error ? reject(error) : resolve());
      });
      ending.catch(() => undefined);
      const sound = { url, end, stop: jest.fn() };
      sounds.push(sound);
      return { play: () => ending, stop: sound.stop };
    },
    setVolume: jest.fn(),
    getVolume: () => 40,
    close: jest.fn(),
  });
  server = new WebSocketServer({ port: 0 });
  server.on('connection', (socket) =>
    socket.on('message', (data: Buffer, isSound) => {
      if (isSound) return void frames.push(data);
      const message = JSON.parse(String(data)) as CallMessageFromApp;
      received.push(message);
      if (message.type === 'enter') greeting.forEach(sendFromServer);
    }),
  );
  await waitUntil(() => !!server.address());
  room = createCallRoom(`http://localhost:${(server.address() as AddressInfo).port}`);
  room.registerListener(((...event) => events.push(event)) as CallRoomListener);
});

afterEach(() => {
  room.destroy();
  server.clients.forEach((socket) => socket.terminate());
  server.close();
  jest.useRealTimers();
});

it('enters, sends the voice, exchanges commands and reports volumes', async () => {
  await enter();
  expect(received).toEqual([{ type: 'enter', ...PARAMS, received: 0 }]);
  expect(events).toEqual([
    ['onEnterRoom', { result: expect.any(Number) }],
    ['onRemoteUserEnterRoom', { userId: 'agent' }],
  ]);

  speak();
  await room.sendCustomCmdMsg(2, 'stop');
  sendFromServer({ type: 'command', cmdId: 1, message: 'state' });
  await waitUntil(() => received.length === 2 && hasEvent('onRecvCustomCmdMsg'));
  expect(getFrameLevels()).toEqual([0x3fff]);
  expect(received[1]).toEqual({ type: 'command', cmdId: 2, message: 'stop' });
  expect(events.at(-1)).toEqual(['onRecvCustomCmdMsg', { cmdID: 1, message: 'state' }]);

  await room.enableAudioVolumeEvaluation(500);
  jest.advanceTimersByTime(1000);
  expect(events.slice(-2).map(([, params]) => params)).toEqual(
    [100, 0].map((volume) => ({
      userVolumes: [
        { userId: '', volume },
        { userId: 'agent', volume: 40 },
      ],
    })),
  );
});

it('plays sentences one after the other and stops at once on a hush message', async () => {
  await enter();
  for (const id of ['a', 'broken', 'c', 'd']) sendFromServer({ type: 'play', id, url: id });
  await waitUntil(() => sounds.length === 4);
  sounds[1]?.end(new Error('404'));
  await new Promise((resolve) => setImmediate(resolve));
  expect(received).toHaveLength(1);
  sounds[0]?.end();
  await waitUntil(() => received.length === 3);
  expect(received.slice(1)).toEqual(['a', 'broken'].map((id) => ({ type: 'played', id })));

  sendFromServer({ type: 'hush' });
  await waitUntil(() => sounds[2]!.stop.mock.calls.length === 1);
  expect(sounds[3]?.stop).toHaveBeenCalled();
  sounds[2]?.end();
  sendFromServer({ type: 'play', id: 'e', url: 'e' });
  await waitUntil(() => sounds.length === 5);
  sounds[4]?.end();
  await waitUntil(() => received.length === 4);
  expect(received[3]).toEqual({ type: 'played', id: 'e' });
});

it('sends silence while muted, even if the user was muted before the microphone opened', async () => {
  await room.muteLocalAudio(true);
  await enter();
  speak();
  await room.exitRoom();
  events = [];
  await enter();
  speak();
  await room.muteLocalAudio(false);
  // The next frame (a short piece of sound) began while the user was muted, so it must be silent.
  speak();
  speak();
  await waitUntil(() => frames.length === 4);
  expect(getFrameLevels()).toEqual([0, 0, 0, 0x3fff]);
});

it('leaves at once and ignores a microphone error that comes after that', async () => {
  let failToOpen = () => {};
  jest.mocked(listenToMicrophone).mockImplementation(
    (options) =>
      new Promise((resolve, reject) => {
        microphones.push(options);
        failToOpen = () => reject(new Error('Permission denied'));
      }),
  );
  await room.enterRoom(PARAMS);
  const opening = room.startLocalAudio();
  await waitUntil(() => microphones.length === 1);
  const leaving = room.exitRoom();
  expect(microphones[0]?.signal.aborted).toBe(true);
  expect(events).toEqual([['onExitRoom', { reason: 0 }]]);
  await leaving;
  failToOpen();
  await expect(opening).resolves.toBeUndefined();
  await room.exitRoom();
  await room.startLocalAudio();
  expect(microphones).toHaveLength(1);
  await expect(room.sendCustomCmdMsg(2, 'stop')).rejects.toThrow();

  await room.enterRoom(PARAMS);
  await waitUntil(() => hasEvent('onRemoteUserEnterRoom'));
  expect(received).toEqual([{ type: 'enter', ...PARAMS, received: 0 }]);
  expect(events).toHaveLength(3);
});

it.each([
  ['closes', () => server.clients.forEach((socket) => socket.terminate())],
  [
    'is reported as lost by the device',
    () => jest.mocked(subscribeToConnectionChanges).mock.lastCall?.[0](false),
  ],
  ['stops without an event', () => jest.advanceTimersByTime(6_000)],
])('reconnects when the connection %s', async (_, breakConnection) => {
  await enter();
  speak(0.1);
  await waitUntil(() => frames.length === 1);
  const since = performance.now();
  breakConnection();
  const brokenSocket = BrowserSocket.last;
  await waitUntil(() => brokenSocket?.readyState === WebSocket.CLOSED);
  // Let the server report that it has received only the first message, so that the app sends the
  // later ones again.
  greeting = [{ type: 'entered', received: 1 }];
  speak(0.2);
  await room.sendCustomCmdMsg(2, 'late');
  // Advance the fake clock slowly. Otherwise, the app's connection timeout would expire before the
  // real connection is open.
  await waitUntil(() => BrowserSocket.last !== brokenSocket, 10);
  await waitUntil(() => received.some(({ type }) => type === 'command'));
  speak(0.3);
  await waitUntil(() => frames.length === 3);
  expect(getFrameLevels()).toEqual([0.1, 0.2, 0.3].map((level) => Math.floor(level * 0x7fff)));
  expect(received.filter(({ type }) => type === 'enter').map((entry) => entry)).toMatchObject([
    { received: 0 },
    { received: 1 },
  ]);
  expect(events.slice(2)).toEqual([
    ['onConnectionLost', { since }],
    ['onConnectionRecovery', {}],
  ]);
  expect(microphones).toHaveLength(1);

  // The connection counts as broken if the server sends nothing for some time. Any message prevents
  // this, not only a heartbeat.
  for (let count = 5; count < 9; count += 1) {
    sendFromServer({ type: 'command', cmdId: 1, message: 'state' });
    await waitUntil(() => events.length === count);
    jest.advanceTimersByTime(5_000);
  }
  expect(events.at(-1)?.[0]).toBe('onRecvCustomCmdMsg');
});

it.each<[string, CallMessageFromServer[], string, unknown]>([
  ['the server refuses', [{ type: 'refused', code: -5 }], 'onEnterRoom', { result: -5 }],
  ['the server does not respond', [], 'onEnterRoom', { result: -100 }],
])('reports a failed entry once when %s', async (_, response, event, params) => {
  greeting = response;
  await room.enterRoom(PARAMS);
  await waitUntil(() => received.length === 1);
  if (response.length === 0) jest.advanceTimersByTime(15_000);
  await waitUntil(() => events.length > 0);
  jest.advanceTimersByTime(60_000);
  expect(events).toEqual([[event, params]]);
});

it.each<[string, () => void, [string, unknown]]>([
  [
    'the server ends the call',
    () => sendFromServer({ type: 'closed', reason: 1 }),
    ['onExitRoom', { reason: 1 }],
  ],
  [
    'the server has ended the call during a reconnect',
    () => {
      greeting = [{ type: 'refused', code: -1 }];
      server.clients.forEach((socket) => socket.terminate());
    },
    ['onExitRoom', { reason: -1 }],
  ],
  [
    'the server stays unreachable, even if the clock is set back',
    () => {
      server.close();
      server.clients.forEach((socket) => socket.terminate());
      jest.setSystemTime(Date.now() - 3_600_000);
    },
    ['onError', { errCode: -100, errMsg: expect.any(String) }],
  ],
  [
    'the last microphone fails',
    () => {
      jest.mocked(listenToMicrophone).mockRejectedValue(new Error('Not found'));
      microphones[0]?.onLost();
    },
    ['onError', { errCode: -101, errMsg: expect.any(String) }],
  ],
])('closes the microphone and reports the reason when %s', async (_, endCall, event) => {
  await enter();
  endCall();
  await waitUntil(() => hasEvent(event[0]), 10);
  expect(events.at(-1)).toEqual(event);
  expect(microphones[0]?.signal.aborted).toBe(true);
  const { length } = events;
  await room.exitRoom();
  expect(events).toHaveLength(length);
});
