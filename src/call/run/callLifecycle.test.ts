import { apiClient } from '@/core/api';
import { abortAllRunningTasksOfSession, appEvents, EVENTS } from '@/core/events';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { createCallRoom, type CallRoom } from '@/platform/call-room';
import { voiceCallForegroundService } from '@/platform/call-service';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { createTestDatabase } from '@/store/db/testing';
import { getCallOpeningLine } from '../prompts';
import { trtcService } from '../room';
import { getElapsedCallDurationSeconds } from '../session';
import { Call } from './Call';
import { interruptAI, toggleMute, toggleSpeaker } from './callButtons';
import { hangup, hangUpOnSignOut, joinCall, pauseSession } from './callLifecycle';
import { SILENCE_PROMPT } from './SilenceDetector';
import { FAKE_CALL_STEP_DURATION_MS, FakeCallRoom, FakeCallServer } from './testing';
import type { VoiceCallOptions } from './types';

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
const inputs = { botId: 'bot', contact: role, config: {}, autoJoin: false } as VoiceCallOptions;

let room: FakeCallRoom;
let server: FakeCallServer;
let currentCall: Call;
/** The methods of the fake room that fail in the current test. */
const failing = new Set<keyof CallRoom>();

const advance = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const getState = () => currentCall.view.getState();

beforeAll(async () => {
  await createTestDatabase();
  const message = { role: 'user', content: '{"type":"text","content":"Call me"}' } as const;
  await MessageRepository.insert('noa', { id: 'm', createdAt: 1, ...message });
});
beforeEach(() => {
  jest.restoreAllMocks();
  jest.useFakeTimers({ now: 1_000_000 });
  jest.spyOn(Math, 'random').mockReturnValue(RING_MS / 7001);
  jest.mocked(createCallRoom).mockImplementation(() => (room = new FakeCallRoom(failing)));
  jest
    .mocked(getCallOpeningLine)
    .mockImplementation(
      () =>
        new Promise((resolve) => setTimeout(resolve, 2 * FAKE_CALL_STEP_DURATION_MS, 'Hey you!')),
    );
  failing.clear();
  trtcService.destroy();
  room = new FakeCallRoom(failing);
  server = new FakeCallServer();
  currentCall = new Call(inputs);
});
afterEach(() => jest.useRealTimers());

function signOut(): void {
  const stopListening = hangUpOnSignOut(currentCall);
  abortAllRunningTasksOfSession();
  appEvents.emit(EVENTS.LOGOUT);
  stopListening();
}

/** Starts the call and waits long enough for the role's AI agent to join. */
async function call(): Promise<void> {
  void joinCall(currentCall);
  await advance(RING_MS + 3 * FAKE_CALL_STEP_DURATION_MS);
}

test('a call gets a prompt, rings, greets the user, keeps a transcript and reports its duration', async () => {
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
  expect(getState()).toMatchObject({ phase: 'joined', remoteUserId: 'agent' });
  expect(room.isMicrophoneOpen).toBe(true);

  const { connectedAt } = getState();
  await advance(5000);
  room.emit('onRemoteUserLeaveRoom', { userId: 'agent' });
  expect(getState().remoteUserId).toBeUndefined();
  room.emit('onRemoteUserEnterRoom', { userId: 'agent' });
  expect(getState().connectedAt).toBe(connectedAt);
  expect(server.bodiesOf('speak')).toEqual([{ sessionId: 's-c1', text: 'Hey you!' }]);

  room.sendFromAgent(10001, { state: 3, roundid: 'r' });
  expect(getState().aiState).toBe(3);
  const say = (text: string, roundid: string, end = true, sender = 'agent') =>
    room.sendFromAgent(10000, { text, roundid, end }, sender);
  say(SILENCE_PROMPT, 'r0', true, 'me');
  say('Hi', 'r1', true, 'me');
  say('Hel', 'r1', false);
  say('Hello', 'r1');
  say('Hello!', 'r1');
  say('So', 'r2', false);
  const textsOf = (entries: { text: string }[]) => entries.map(({ text }) => text);
  expect(textsOf(getState().subtitles)).toEqual(['Hello!', 'So']);
  expect(textsOf(getState().transcript)).toEqual(['Hi', 'Hello!']);
  expect(await interruptAI(currentCall)).toBe(true);
  expect(room.commands).toMatchObject([{ type: 20001, sender: 'me', receiver: ['bot'] }]);

  const result = await hangup(currentCall);
  expect(result).toMatchObject({ duration: 5, sessionId: 's-c1', conversationId: 'c1' });
  expect(server.bodiesOf('stop')).toEqual([{ id: 'c1', duration: 5 }]);
  expect(getState()).toMatchObject({ phase: 'ended', session: undefined, connectedAt: undefined });
  expect(getState().transcript).toHaveLength(2);
});

test.each([
  ['hanging up', () => void hangup(currentCall)],
  ['pausing', () => void pauseSession(currentCall)],
  ['signing out', signOut],
])(
  '%s ends a call at once at any time while it is starting, also on the server',
  async (_case, endCall) => {
    const phases = new Set<string>();
    for (
      let time = 0;
      time < RING_MS + 10 * FAKE_CALL_STEP_DURATION_MS;
      time += FAKE_CALL_STEP_DURATION_MS / 2
    ) {
      currentCall = new Call(inputs);
      server = new FakeCallServer();
      const visibility = jest.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden');
      void joinCall(currentCall);
      await advance(FAKE_CALL_STEP_DURATION_MS);
      visibility.mockReturnValue('visible');
      document.dispatchEvent(new Event('visibilitychange'));
      await advance(time);
      phases.add(`${getState().phase} ${room.isMicrophoneOpen}`);

      const sent = server.requests.length;
      endCall();
      await advance(0);
      const { entered, isMicrophoneOpen } = room;
      expect([getState().phase, entered, isMicrophoneOpen]).toEqual(['ended', undefined, false]);
      await advance(20_000);
      expect([getState().phase, room.entered, room.isMicrophoneOpen]).toEqual([
        'ended',
        undefined,
        false,
      ]);
      // After a sign-out, the app sends no request. The server ends the session by its own timeout.
      if (endCall === signOut) expect(server.requests).toHaveLength(sent);
      else expect([...server.running]).toEqual([]);
    }
    expect([...phases]).toEqual(expect.arrayContaining(['connecting false', 'joined true']));
  },
);

test('a paused call continues in a new session and stays muted', async () => {
  await call();
  await toggleMute(currentCall);
  await toggleSpeaker(currentCall);
  await advance(3000);
  const paused = await pauseSession(currentCall);
  expect(paused).toMatchObject({ duration: 3, conversationId: 'c1' });
  await call();
  expect(getState()).toMatchObject({ phase: 'joined', isMuted: true, session: { id: 'c2' } });
  expect(room).toMatchObject({ isMuted: true, isOnSpeaker: true, isMicrophoneOpen: true });
  expect([...server.running]).toEqual(['c2']);
  expect(await hangup(currentCall)).toMatchObject({ duration: 0, conversationId: 'c2' });
  expect(getState().isMuted).toBe(false);
});

test('a delayed request of a cancelled call does not end the next call', async () => {
  server.requestDelay = 5000;
  void joinCall(currentCall);
  await advance(FAKE_CALL_STEP_DURATION_MS);
  await hangup(currentCall);
  await call();
  await advance(10_000);
  expect(getState().phase).toBe('joined');
  expect([...server.running]).toEqual([getState().session?.id]);
});

const refuseStart = (status: number) => () => void (server.faults.start = status);

test.each([
  ['a refused start', refuseStart(400), 'The server says no', true],
  ['a server error', refuseStart(503), '服务器出了点问题，请稍后再试', false],
  ['a session without an id', () => void (server.uid = ''), '会话缺少 TRTC 用户 ID', false],
  ['a closed room', () => void failing.add('enterRoom'), '进房失败', false],
  ['a missing microphone', () => void failing.add('startLocalAudio'), '进入通话失败', false],
])(
  'the user sees an error message after %s',
  async (_case, prepareFailure, message, startRejected) => {
    prepareFailure();
    await call();
    expect(getState()).toMatchObject({ phase: 'error', errorText: i18n.t(message) });
    expect(getState().startRejected).toBe(startRejected);
    expect(room.entered).toBeUndefined();
    expect([...server.running]).toEqual([]);
  },
);

test.each([
  ['pausing', pauseSession],
  ['hanging up', hangup],
])(
  'the user sees an error message if the app cannot leave the room after %s',
  async (_case, endCall) => {
    await call();
    failing.add('exitRoom');
    expect(await endCall(currentCall)).toMatchObject({ conversationId: 'c1' });
    expect(getState()).toMatchObject({ phase: 'error', errorText: i18n.t('结束通话失败') });
  },
);

test('the notification gets a new access token when a heartbeat has refreshed the old one', async () => {
  jest.spyOn(apiClient, 'getBaseUrl').mockReturnValue('https://server');
  const getToken = jest.spyOn(apiClient, 'getToken').mockReturnValue('old');
  const start = jest.spyOn(voiceCallForegroundService, 'start');
  await call();
  await advance(10_000);
  getToken.mockReturnValue('new');
  // If the native service refuses the new token, the next heartbeat tries again.
  start.mockRejectedValueOnce(new Error('The app is in the background'));
  await advance(40_000);
  expect(start.mock.calls.map(([{ heartbeat }]) => heartbeat?.accessToken)).toEqual([
    undefined,
    'old',
    'new',
    'new',
  ]);
});

test('hanging up twice returns the duration twice, since the call record may need the second result', async () => {
  await call();
  await advance(4000);
  void hangup(currentCall);
  expect(await hangup(currentCall)).toMatchObject({ duration: 4, conversationId: 'c1' });
  expect(server.bodiesOf('stop')).toHaveLength(1);
});

test('the duration of a call that fails does not include the time until the user hangs up', async () => {
  await call();
  await advance(4000);
  room.emit('onError', { errCode: 7, errMsg: 'Gone' });
  expect(getState()).toMatchObject({ phase: 'error', errorText: 'Gone' });
  expect(room.isMicrophoneOpen).toBe(false);
  await advance(60_000);
  expect(await hangup(currentCall)).toMatchObject({ duration: 4, conversationId: 'c1' });
  expect(server.bodiesOf('stop')).toHaveLength(1);
});

test('the duration ends when the connection is lost, unless it recovers', async () => {
  await call();
  await advance(4000);
  const loseConnection = () => room.emit('onConnectionLost', { since: performance.now() });
  loseConnection();
  await advance(6000);
  room.emit('onConnectionRecovery', {});
  await advance(2000);
  loseConnection();
  await advance(9000);
  room.emit('onExitRoom', { reason: -1 });
  expect(await pauseSession(currentCall)).toMatchObject({ duration: 12 });
});

test.each([
  ['back', -400_000],
  ['forward', 400_000],
])('if the clock is set %s, the call rings and lasts as long as before', async (_, change) => {
  void joinCall(currentCall);
  await advance(FAKE_CALL_STEP_DURATION_MS);
  jest.setSystemTime(Date.now() + change);
  await advance(RING_MS + 2 * FAKE_CALL_STEP_DURATION_MS);
  expect(getState().phase).toBe('joined');

  await advance(4000);
  jest.setSystemTime(Date.now() + change);
  await advance(2000);
  room.emit('onConnectionLost', { since: performance.now() });
  const { connectedAt, connectionLostAt } = getState();
  expect(getElapsedCallDurationSeconds(connectedAt, connectionLostAt)).toBe(6);
  await advance(9000);
  expect(getState().inactivityTimedOut).toBe(false);
  expect(await hangup(currentCall)).toMatchObject({ duration: 6 });
});

test('each session detects used-up minutes by a heartbeat or when the server closes the room', async () => {
  await call();
  await advance(20_000);
  expect(getState().quotaExhausted).toBe(false);
  server.minutesLeft = 0;
  server.faults.heartbeat = 500;
  await advance(10_000);
  expect(getState().quotaExhausted).toBe(false);
  server.faults.heartbeat = undefined;
  await advance(11_000);
  expect(getState().quotaExhausted).toBe(true);

  await pauseSession(currentCall);
  expect(getState().quotaExhausted).toBe(false);
  await call();
  room.emit('onExitRoom', { reason: 3 });
  expect(getState()).toMatchObject({ phase: 'ended', quotaExhausted: true });
});

test('a greeting that failed is repeated when the agent re-enters the room', async () => {
  server.faults.speak = 500;
  await call();
  await advance(FAKE_CALL_STEP_DURATION_MS);
  server.faults.speak = undefined;
  const enter = () => room.emit('onRemoteUserEnterRoom', { userId: 'agent' });
  enter();
  await advance(FAKE_CALL_STEP_DURATION_MS);
  enter();
  expect(server.bodiesOf('speak')).toHaveLength(2);
});

test('the role speaks after ten seconds of silence, and the call times out after five minutes', async () => {
  await call();
  const listen = () => room.sendFromAgent(10001, { state: 1 });
  const setVolume = (volume: number) =>
    room.emit('onUserVoiceVolume', {
      userVolumes: [
        { userId: 'agent', volume: 90 },
        { userId: '', volume },
      ],
    });
  const countSilencePrompts = () =>
    room.commands.filter(({ payload }) => payload.message === SILENCE_PROMPT).length;
  await advance(20_000);
  expect(countSilencePrompts()).toBe(0);
  listen();
  await advance(9000);
  setVolume(11);
  await advance(9900);
  setVolume(10);
  listen();
  expect(countSilencePrompts()).toBe(0);
  await advance(2100);
  expect(countSilencePrompts()).toBe(1);
  await advance(7900);
  expect(countSilencePrompts()).toBe(1);
  await advance(2200);
  expect(countSilencePrompts()).toBe(2);

  await advance(270_000);
  expect(getState().inactivityTimedOut).toBe(false);
  // Simulate ten minutes in the background. The volume events from that time only arrive after the
  // app has returned to the foreground.
  const getFakeTime = performance.now;
  jest.spyOn(performance, 'now').mockImplementation(() => getFakeTime() + 600_000);
  await advance(4900);
  setVolume(11);
  await advance(299_000);
  expect(getState().inactivityTimedOut).toBe(false);
  await advance(11_000);
  expect(getState().inactivityTimedOut).toBe(true);
});

test('pressing the microphone or speaker button after a call creates no room', async () => {
  await call();
  await hangup(currentCall);
  jest.mocked(createCallRoom).mockClear();
  await toggleMute(currentCall);
  await toggleSpeaker(currentCall);
  expect(createCallRoom).not.toHaveBeenCalled();
  expect(getState()).toMatchObject({ phase: 'ended', isMuted: false, isSpeakerOn: false });
});

test('a toast appears when muting or the speaker fails, and the call continues', async () => {
  await call();
  failing.add('muteLocalAudio').add('setAudioRoute');
  await toggleMute(currentCall);
  await toggleSpeaker(currentCall);
  expect(toast.error).toHaveBeenCalledTimes(2);
  expect(getState()).toMatchObject({ phase: 'joined', isMuted: false, isSpeakerOn: false });
});
