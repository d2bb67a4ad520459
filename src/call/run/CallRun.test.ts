import { abortSession, appEvents, EVENTS } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { createCallRoom, type CallRoom } from '@/platform/call-room';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { startFreshDatabase } from '@/store/db/testing';
import { getCallOpeningLine } from '../prompts';
import { trtcService } from '../room';
import { CallRun } from './CallRun';
import { SILENCE_PROMPT } from './Silence';
import { CallServer, DrivenRoom, STEP } from './testing';
import type { CallInputs } from './types';

jest.mock('@/platform/call-room', () => ({ createCallRoom: jest.fn() }));
jest.mock('../prompts', () => ({
  ...jest.requireActual('../prompts'),
  getCallOpeningLine: jest.fn(),
}));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
}));

const RING_MS = 700;
const role: Contact = {
  id: 'noa',
  name: 'Noa',
  serverId: 'bot',
  cid: 'cid',
  languageCode: 'en',
  voice: { voiceId: 'alto', frequency: 'sometimes' },
};
const inputs = { botId: 'bot', contact: role, config: {}, autoJoin: false } as CallInputs;

let room: DrivenRoom;
let server: CallServer;
let run: CallRun;
let close: () => void;
/** The steps of the room that fail. */
const breaking = new Set<keyof CallRoom>();

const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const see = () => run.view.getState();

beforeAll(async () => {
  await startFreshDatabase();
  const words = { role: 'user', content: '{"type":"text","content":"Call me"}' } as const;
  await MessageRepository.insert('noa', { id: 'm', createdAt: 1, ...words });
});
beforeEach(() => {
  jest.restoreAllMocks();
  jest.useFakeTimers({ now: 1_000_000 });
  jest.spyOn(Math, 'random').mockReturnValue(RING_MS / 7001);
  jest.mocked(createCallRoom).mockImplementation(() => (room = new DrivenRoom(breaking)));
  jest
    .mocked(getCallOpeningLine)
    .mockImplementation(() => new Promise((resolve) => setTimeout(resolve, 2 * STEP, 'Hey you!')));
  breaking.clear();
  trtcService.destroy();
  room = new DrivenRoom(breaking);
  server = new CallServer();
  run = new CallRun(inputs);
  close = run.open();
});
afterEach(() => jest.useRealTimers());

function signOut(): void {
  abortSession();
  appEvents.emit(EVENTS.LOGOUT);
}

/** Calls the role, which picks up. */
async function call(): Promise<void> {
  void run.operations.joinCall();
  await pass(RING_MS + 3 * STEP);
}

test('a call is prepared, rings, and is told to its end', async () => {
  await call();
  const [request] = server.bodiesOf('start');
  expect(request).toMatchObject({ botId: 'bot', voiceId: 'alto' });
  expect(request!.llmConfig).toMatchObject({
    systemPrompt: expect.stringContaining('Noa'),
    userMessages: [
      { role: 'user', content: 'Call me' },
      { role: 'user', content: expect.stringContaining('英語') },
    ],
  });
  expect(room.entered).toEqual({ sdkAppId: 1, userId: 'me', userSig: 'sig', roomId: 7 });
  expect(see()).toMatchObject({ phase: 'joined', remoteUserId: 'agent' });
  expect(room.isMicrophoneOpen).toBe(true);

  const { connectedAt } = see();
  await pass(5000);
  room.tell('onRemoteUserLeaveRoom', { userId: 'agent' });
  expect(see().remoteUserId).toBeUndefined();
  room.tell('onRemoteUserEnterRoom', { userId: 'agent' });
  expect(see().connectedAt).toBe(connectedAt);
  expect(server.bodiesOf('speak')).toEqual([{ sessionId: 's-c1', text: 'Hey you!' }]);

  room.report(10001, { state: 3, roundid: 'r' });
  expect(see().aiState).toBe(3);
  const say = (text: string, roundid: string, end = true, sender = 'agent') =>
    room.report(10000, { text, roundid, end }, sender);
  say(SILENCE_PROMPT, 'r0', true, 'me');
  say('Hi', 'r1', true, 'me');
  say('Hel', 'r1', false);
  say('Hello', 'r1');
  say('Hello!', 'r1');
  say('So', 'r2', false);
  const textsOf = (entries: { text: string }[]) => entries.map(({ text }) => text);
  expect(textsOf(see().subtitles)).toEqual(['Hello!', 'So']);
  expect(textsOf(see().transcript)).toEqual(['Hi', 'Hello!']);
  expect(await run.operations.interruptAI()).toBe(true);
  expect(room.commands).toMatchObject([{ type: 20001, sender: 'me', receiver: ['bot'] }]);

  const result = await run.operations.hangup();
  expect(result).toMatchObject({ duration: 5, sessionId: 's-c1', conversationId: 'c1' });
  expect(server.bodiesOf('stop')).toEqual([{ id: 'c1', duration: 5 }]);
  expect(see()).toMatchObject({ phase: 'ended', session: undefined, connectedAt: 0 });
  expect(see().transcript).toHaveLength(2);
});

test.each(['hangup', 'pauseSession', 'close', 'signOut'] as const)(
  'whenever %s comes on the way into a call, it works at once and leaves nothing behind',
  async (way) => {
    const phases = new Set<string>();
    for (let time = 0; time < RING_MS + 10 * STEP; time += STEP / 2) {
      run = new CallRun(inputs);
      close = run.open();
      server = new CallServer();
      const visibility = jest.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
      void run.operations.joinCall();
      await pass(STEP);
      visibility.mockReturnValue('visible');
      document.dispatchEvent(new Event('visibilitychange'));
      await pass(time);
      phases.add(`${see().phase} ${room.isMicrophoneOpen}`);

      const sent = server.requests.length;
      if (way === 'close') close();
      else if (way === 'signOut') signOut();
      else void run.operations[way]();
      await pass(0);
      const { entered, isMicrophoneOpen } = room;
      expect([see().phase, entered, isMicrophoneOpen]).toEqual(['ended', undefined, false]);
      await pass(20_000);
      expect([see().phase, room.entered, room.isMicrophoneOpen]).toEqual([
        'ended',
        undefined,
        false,
      ]);
      // The server ends by itself what an account has left behind.
      if (way === 'signOut') expect(server.requests).toHaveLength(sent);
      else expect([...server.running]).toEqual([]);
    }
    expect([...phases]).toEqual(expect.arrayContaining(['connecting false', 'joined true']));
  },
);

test('a paused call is taken up in a new session, as muted as it was', async () => {
  await call();
  await run.operations.toggleMute();
  await pass(3000);
  const paused = await run.operations.pauseSession();
  expect(paused).toMatchObject({ duration: 3, conversationId: 'c1' });
  await call();
  expect(see()).toMatchObject({ phase: 'joined', isMuted: true, session: { id: 'c2' } });
  expect(room).toMatchObject({ isMuted: true, isMicrophoneOpen: true });
  expect([...server.running]).toEqual(['c2']);
  expect(await run.operations.hangup()).toMatchObject({ duration: 0, conversationId: 'c2' });
  expect(see().isMuted).toBe(false);
});

test('a cancelled call that hangs on the line does not end the next one', async () => {
  server.delay = 5000;
  void run.operations.joinCall();
  await pass(STEP);
  await run.operations.hangup();
  await call();
  await pass(10_000);
  expect(see().phase).toBe('joined');
  expect([...server.running]).toEqual([see().session?.id]);
});

const refuseStart = (status: number) => () => void (server.faults.start = status);

test.each([
  ['a refused start', refuseStart(400), 'The server says no', true],
  ['a server in trouble', refuseStart(503), '服务器出了点问题，请稍后再试', false],
  ['a session without an id', () => void (server.uid = ''), '会话缺少 TRTC 用户 ID', false],
  ['a closed room', () => void breaking.add('enterRoom'), '进房失败', false],
  ['a missing microphone', () => void breaking.add('startLocalAudio'), '进入通话失败', false],
])('%s ends in words for the user', async (_case, spoil, words, startRejected) => {
  spoil();
  await call();
  expect(see()).toMatchObject({ phase: 'error', errorText: i18n.t(words) });
  expect(see().startRejected).toBe(startRejected);
  expect(room.entered).toBeUndefined();
  expect([...server.running]).toEqual([]);
});

test('a call that breaks off lasts no longer, however late the user hangs up', async () => {
  await call();
  await pass(4000);
  room.tell('onError', { errCode: 7, errMsg: 'Gone' });
  expect(see()).toMatchObject({ phase: 'error', errorText: 'Gone' });
  expect(room.isMicrophoneOpen).toBe(false);
  await pass(60_000);
  expect(await run.operations.hangup()).toMatchObject({ duration: 4, conversationId: 'c1' });
  expect(server.bodiesOf('stop')).toHaveLength(1);
});

test('a call whose line is broken lasts until its last sign, unless the line comes back', async () => {
  await call();
  await pass(4000);
  const loseLine = () => room.tell('onConnectionLost', { since: Date.now() });
  loseLine();
  await pass(6000);
  room.tell('onConnectionRecovery', {});
  await pass(2000);
  loseLine();
  await pass(9000);
  room.tell('onExitRoom', { reason: -1 });
  expect(await run.operations.pauseSession()).toMatchObject({ duration: 12 });
});

test('used-up minutes are told in every session, by a heartbeat or the end of the room', async () => {
  await call();
  await pass(20_000);
  expect(see().quotaExhausted).toBe(false);
  server.minutesLeft = 0;
  server.faults.heartbeat = 500;
  await pass(10_000);
  expect(see().quotaExhausted).toBe(false);
  server.faults.heartbeat = undefined;
  await pass(11_000);
  expect(see().quotaExhausted).toBe(true);

  await run.operations.pauseSession();
  expect(see().quotaExhausted).toBe(false);
  await call();
  room.tell('onExitRoom', { reason: 3 });
  expect(see()).toMatchObject({ phase: 'ended', quotaExhausted: true });
});

test('a greeting that got lost is said when the role comes again', async () => {
  server.faults.speak = 500;
  await call();
  await pass(STEP);
  server.faults.speak = undefined;
  const enter = () => room.tell('onRemoteUserEnterRoom', { userId: 'agent' });
  enter();
  await pass(STEP);
  enter();
  expect(server.bodiesOf('speak')).toHaveLength(2);
});

test('the role speaks into a silence, and after five minutes the user is gone', async () => {
  await call();
  const listen = () => room.report(10001, { state: 1 });
  const speak = (volume: number) =>
    room.tell('onUserVoiceVolume', {
      userVolumes: [
        { userId: 'agent', volume: 90 },
        { userId: '', volume },
      ],
    });
  const countPrompts = () =>
    room.commands.filter(({ payload }) => payload.message === SILENCE_PROMPT).length;
  await pass(20_000);
  expect(countPrompts()).toBe(0);
  listen();
  await pass(9000);
  speak(11);
  await pass(9900);
  speak(10);
  expect(countPrompts()).toBe(0);
  await pass(2100);
  expect(countPrompts()).toBe(1);
  await pass(7900);
  expect(countPrompts()).toBe(1);
  await pass(2200);
  expect(countPrompts()).toBe(2);

  await pass(270_000);
  expect(see().inactivityTimedOut).toBe(false);
  // The phone wakes up after a while in the background, and tells only then how loud it was meanwhile.
  jest.setSystemTime(Date.now() + 600_000);
  await pass(4900);
  speak(11);
  await pass(299_000);
  expect(see().inactivityTimedOut).toBe(false);
  await pass(11_000);
  expect(see().inactivityTimedOut).toBe(true);
});

test('a switch that fails says so, and the call goes on', async () => {
  await call();
  breaking.add('muteLocalAudio').add('setAudioRoute');
  await run.operations.toggleMute();
  await run.operations.toggleSpeaker();
  expect(toast.error).toHaveBeenCalledTimes(2);
  expect(see()).toMatchObject({ phase: 'joined', isMuted: false, isSpeakerOn: false });
});
