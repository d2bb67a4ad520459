/** @jest-environment node */
import type { AddressInfo } from 'node:net';
import { WebSocket, WebSocketServer } from 'ws';
import { subscribeNetwork } from '../network';
import { createCallRoom } from './createCallRoom';
import { createSoundOutput } from './createSoundOutput';
import type { MicrophoneUse } from './deviceTypes';
import { listenToMicrophone } from './listenToMicrophone';
import type { CallRoom, RoomListener } from './types';
import type { FromRoom, ToRoom } from './wire';

jest.mock('../network', () => ({ subscribeNetwork: jest.fn(() => () => undefined) }));
jest.mock('./listenToMicrophone', () => ({ CANCELS_ECHO: true, listenToMicrophone: jest.fn() }));
jest.mock('./createSoundOutput', () => ({ createSoundOutput: jest.fn() }));

const PARAMS = { sdkAppId: 1, userId: 'me', userSig: 'secret', roomId: 7 };

let server: WebSocketServer;
let room: CallRoom;
/** What the server was told, and what the app was. */
let told: ToRoom[];
let frames: Buffer[];
let events: [string, unknown][];
/** What the server answers to those who enter. */
let greeting: FromRoom[];
let microphones: MicrophoneUse[];
let sounds: { url: string; end(error?: Error): void; stop: jest.Mock }[];

/** As in a browser, where a failing socket only closes. */
class BrowserSocket extends WebSocket {
  static last?: WebSocket;
  constructor(url: string) {
    super(url);
    BrowserSocket.last = this;
    this.on('error', () => undefined);
  }
}

/** The network takes its time; the clock of the app goes on only when told. */
async function until(isSo: () => boolean, tick = 0): Promise<void> {
  const patience = performance.now() + 3000;
  while (!isSo()) {
    if (performance.now() > patience) throw new Error(`Nothing came of ${isSo}`);
    jest.advanceTimersByTime(tick);
    await new Promise((resolve) => setImmediate(resolve));
  }
}

const say = (message: FromRoom) =>
  server.clients.forEach((socket) => socket.send(JSON.stringify(message)));
const has = (name: string) => events.some(([event]) => event === name);
const speak = (level = 0.5) =>
  microphones.at(-1)?.onSound(new Float32Array(1600).fill(level), 16_000);
const levels = () => frames.map((frame) => frame.readInt16LE(frame.length - 2));

async function enter(): Promise<void> {
  await room.enterRoom(PARAMS);
  await until(() => events.at(-1)?.[0] === 'onRemoteUserEnterRoom');
  await room.startLocalAudio();
}

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate', 'queueMicrotask', 'performance'] });
  Object.assign(globalThis, { WebSocket: BrowserSocket });
  [told, frames, events, microphones, sounds] = [[], [], [], [], []];
  greeting = [
    { type: 'entered', received: 0 },
    { type: 'memberEntered', userId: 'agent' },
  ];
  jest.mocked(listenToMicrophone).mockImplementation(async (use) => void microphones.push(use));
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
      const message = JSON.parse(String(data)) as ToRoom;
      told.push(message);
      if (message.type === 'enter') greeting.forEach(say);
    }),
  );
  await until(() => !!server.address());
  room = createCallRoom(`http://localhost:${(server.address() as AddressInfo).port}`);
  room.registerListener(((...event) => events.push(event)) as RoomListener);
});

afterEach(() => {
  room.destroy();
  server.clients.forEach((socket) => socket.terminate());
  server.close();
  jest.useRealTimers();
});

it('enters, speaks, gives and takes commands, and reports how loud it is', async () => {
  await enter();
  expect(told).toEqual([{ type: 'enter', ...PARAMS, received: 0 }]);
  expect(events).toEqual([
    ['onEnterRoom', { result: expect.any(Number) }],
    ['onRemoteUserEnterRoom', { userId: 'agent' }],
  ]);

  speak();
  await room.sendCustomCmdMsg(2, 'stop');
  say({ type: 'command', cmdId: 1, message: 'state' });
  await until(() => told.length === 2 && has('onRecvCustomCmdMsg'));
  expect(levels()).toEqual([0x3fff]);
  expect(told[1]).toEqual({ type: 'command', cmdId: 2, message: 'stop' });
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

it('plays what is said one after the other, and is silent at once when asked', async () => {
  await enter();
  for (const id of ['a', 'broken', 'c', 'd']) say({ type: 'play', id, url: id });
  await until(() => sounds.length === 4);
  sounds[1]?.end(new Error('404'));
  await new Promise((resolve) => setImmediate(resolve));
  expect(told).toHaveLength(1);
  sounds[0]?.end();
  await until(() => told.length === 3);
  expect(told.slice(1)).toEqual(['a', 'broken'].map((id) => ({ type: 'played', id })));

  say({ type: 'hush' });
  await until(() => sounds[2]!.stop.mock.calls.length === 1);
  expect(sounds[3]?.stop).toHaveBeenCalled();
  sounds[2]?.end();
  say({ type: 'play', id: 'e', url: 'e' });
  await until(() => sounds.length === 5);
  sounds[4]?.end();
  await until(() => told.length === 4);
  expect(told[3]).toEqual({ type: 'played', id: 'e' });
});

it('lets nothing out that is said while muted, from before the microphone opens until the end', async () => {
  await room.muteLocalAudio(true);
  await enter();
  speak();
  await room.exitRoom();
  events = [];
  await enter();
  speak();
  await room.muteLocalAudio(false);
  // This frame began before the user wished to be heard again.
  speak();
  speak();
  await until(() => frames.length === 4);
  expect(levels()).toEqual([0, 0, 0, 0x3fff]);
});

it('leaves at once, and what comes late for the earlier stay is closed and reaches nobody', async () => {
  let open = () => {};
  jest.mocked(listenToMicrophone).mockImplementation(
    (use) =>
      new Promise((resolve, reject) => {
        microphones.push(use);
        open = () => reject(new Error('Permission denied'));
      }),
  );
  await room.enterRoom(PARAMS);
  const opening = room.startLocalAudio();
  await until(() => microphones.length === 1);
  const leaving = room.exitRoom();
  expect(microphones[0]?.signal.aborted).toBe(true);
  expect(events).toEqual([['onExitRoom', { reason: 0 }]]);
  await leaving;
  open();
  await expect(opening).resolves.toBeUndefined();
  await room.exitRoom();
  await room.startLocalAudio();
  expect(microphones).toHaveLength(1);
  await expect(room.sendCustomCmdMsg(2, 'stop')).rejects.toThrow();

  await room.enterRoom(PARAMS);
  await until(() => has('onRemoteUserEnterRoom'));
  expect(told).toEqual([{ type: 'enter', ...PARAMS, received: 0 }]);
  expect(events).toHaveLength(3);
});

it.each([
  ['breaks off', () => server.clients.forEach((socket) => socket.terminate())],
  ['is known to be gone', () => jest.mocked(subscribeNetwork).mock.lastCall?.[0](false)],
  ['dies without a word', () => jest.advanceTimersByTime(6_000)],
])('comes back by itself when the connection %s', async (_, lose) => {
  await enter();
  speak(0.1);
  await until(() => frames.length === 1);
  const since = Date.now();
  lose();
  const lost = BrowserSocket.last;
  await until(() => lost?.readyState === WebSocket.CLOSED);
  // What has arrived is not said again, and what was said meanwhile is.
  greeting = [{ type: 'entered', received: 1 }];
  speak(0.2);
  await room.sendCustomCmdMsg(2, 'late');
  // The app's clock goes on to the next try only: it would outrun the network of a busy machine.
  await until(() => BrowserSocket.last !== lost, 10);
  await until(() => told.some(({ type }) => type === 'command'));
  speak(0.3);
  await until(() => frames.length === 3);
  expect(levels()).toEqual([0.1, 0.2, 0.3].map((level) => Math.floor(level * 0x7fff)));
  expect(told.filter(({ type }) => type === 'enter').map((entry) => entry)).toMatchObject([
    { received: 0 },
    { received: 1 },
  ]);
  expect(events.slice(2)).toEqual([
    ['onConnectionLost', { since }],
    ['onConnectionRecovery', {}],
  ]);
  expect(microphones).toHaveLength(1);

  // Whatever comes is a sign that the line is alive.
  for (let count = 5; count < 9; count += 1) {
    say({ type: 'command', cmdId: 1, message: 'state' });
    await until(() => events.length === count);
    jest.advanceTimersByTime(5_000);
  }
  expect(events.at(-1)?.[0]).toBe('onRecvCustomCmdMsg');
});

it.each<[string, FromRoom[], string, unknown]>([
  ['the server refuses', [{ type: 'refused', code: -5 }], 'onEnterRoom', { result: -5 }],
  ['the server says nothing', [], 'onEnterRoom', { result: -100 }],
])('tells once that it was not entered when %s', async (_, answer, event, params) => {
  greeting = answer;
  await room.enterRoom(PARAMS);
  await until(() => told.length === 1);
  if (answer.length === 0) jest.advanceTimersByTime(15_000);
  await until(() => events.length > 0);
  jest.advanceTimersByTime(60_000);
  expect(events).toEqual([[event, params]]);
});

it.each<[string, () => void, [string, unknown]]>([
  ['the server ends it', () => say({ type: 'closed', reason: 1 }), ['onExitRoom', { reason: 1 }]],
  [
    'the server has ended it meanwhile',
    () => {
      greeting = [{ type: 'refused', code: -1 }];
      server.clients.forEach((socket) => socket.terminate());
    },
    ['onExitRoom', { reason: -1 }],
  ],
  [
    'the server stays away',
    () => {
      server.close();
      server.clients.forEach((socket) => socket.terminate());
    },
    ['onError', { errCode: -100, errMsg: expect.any(String) }],
  ],
  [
    'the microphone is gone and there is no other',
    () => {
      jest.mocked(listenToMicrophone).mockRejectedValue(new Error('Not found'));
      microphones[0]?.onLost();
    },
    ['onError', { errCode: -101, errMsg: expect.any(String) }],
  ],
])('closes the microphone and says why when %s', async (_, end, event) => {
  await enter();
  end();
  await until(() => has(event[0]), 10);
  expect(events.at(-1)).toEqual(event);
  expect(microphones[0]?.signal.aborted).toBe(true);
  const { length } = events;
  await room.exitRoom();
  expect(events).toHaveLength(length);
});
