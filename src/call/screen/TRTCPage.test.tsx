import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { requestMicrophonePermission } from '@/chat';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { atomStore, callParamsAtom, setContacts } from '@/core/state';
import { darkenAtEar } from '@/platform/call-room';
import { toast } from '@/platform/toast';
import { mockApi, storeSession } from '@/session/testing';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';
import { AiDialogueState } from '../session';
import { useTrtcCall, type VoiceCall, type VoiceCallOptions } from '../run';
import { TRTCPage } from './TRTCPage';

jest.mock('@/chat', () => ({
  requestMicrophonePermission: jest.fn(),
  formatTranscriptText: jest.requireActual('@/chat/summary/getVoiceChatSummary')
    .formatTranscriptText,
}));
jest.mock('../run', () => ({ useTrtcCall: jest.fn() }));
jest.mock('../minutes/VoiceCallRechargeSheet', () => ({
  VoiceCallRechargeSheet: jest.fn(() => null),
}));
jest.mock('@/platform/call-room', () => ({ hasEarpiece: true, darkenAtEar: jest.fn() }));
// Replace these components, because the router's mock of Reanimated lacks functions that they need.
jest.mock('./CallAvatar', () => ({ CallAvatar: () => null }));
jest.mock('./AudioWaveform', () => ({ AudioWaveform: () => null }));
jest.mock('./playOutOfMinutesSound', () => ({
  playOutOfMinutesSound: jest.fn(async () => undefined),
}));
jest.mock('expo-keep-awake', () => ({
  activateKeepAwakeAsync: async () => undefined,
  deactivateKeepAwake: async () => undefined,
}));

const session = { id: 'conversation', sessionId: 'session', uid: 'in-room' };
const connectedState = {
  phase: 'joined',
  remoteUserId: 'agent',
  connectedAt: 1,
  session,
  transcript: [
    { roundid: '1', sender: 'agent', text: 'Hello?', end: true },
    { roundid: '2', sender: 'in-room', text: 'It is me.', end: true },
  ],
} as Partial<VoiceCall>;
const idleState: Partial<VoiceCall> = { phase: 'idle', transcript: [] };

let getState: () => Partial<VoiceCall>;
let changeState: (part: Partial<VoiceCall>) => void;
let inputs: VoiceCallOptions;
/** The duration of the call that `end` returns. */
let callSeconds = 65;
/** Resolves when the server has stopped the call. */
let whenStopped: Promise<void> | undefined;
const end = jest.fn(async () => {
  const { connectedAt, transcript = [] } = getState();
  changeState({
    ...idleState,
    phase: 'ended',
    session: undefined,
    connectedAt: undefined,
    quotaExhausted: false,
  });
  return {
    duration: callSeconds,
    wasConnected: connectedAt !== undefined,
    sessionId: 'session',
    conversationId: 'conversation',
    userId: 'in-room',
    transcript,
    whenStopped,
  };
});
const interruptAI = jest.fn();
function useFakeCall(given: VoiceCallOptions): VoiceCall {
  const [state, setState] = useState(idleState);
  useEffect(() => {
    inputs = given;
    getState = () => state;
    changeState = (part) => setState((known) => ({ ...known, ...part }));
  });
  return { ...state, hangup: end, pauseSession: end, interruptAI } as unknown as VoiceCall;
}

const serveMinutes = (callMinutesBalance: number) =>
  mockApi({ 'GET /v1/assets/detail': { body: { asset: { callMinutesBalance } } } });
const getSheet = () => jest.mocked(VoiceCallRechargeSheet).mock.lastCall![0];
const getRecords = () =>
  (atomStore.get(callParamsAtom) ?? []).map(({ callRecordAction: { status, durationText } }) =>
    status === 'connected' ? durationText : status,
  );

async function open(id = 'noa') {
  const Empty = () => null;
  const Page = () => (
    <QueryClientProvider client={queryClient}>
      <TRTCPage />
    </QueryClientProvider>
  );
  // As in the app, the screens are in a stack, so the call stays mounted while another screen
  // covers it.
  const _layout = () => <Stack />;
  const { getPathname } = renderRouter({ _layout, index: Empty, chat: Empty, 'trtc/call': Page });
  act(() => router.push('/chat'));
  await act(async () => router.push({ pathname: '/trtc/call', params: { id } }));
  await act(async () => {});
  return getPathname;
}
const press = (name: string) =>
  act(async () => void fireEvent.press(screen.getByRole('button', { name: i18n.t(name) })));

beforeEach(() => {
  jest.clearAllMocks();
  whenStopped = undefined;
  queryClient.clear();
  storeSession('anna');
  atomStore.set(callParamsAtom, null);
  setContacts(() => [{ id: 'noa', serverId: 'server-noa', name: 'Noa' }]);
  jest.mocked(useTrtcCall).mockImplementation(useFakeCall);
  jest.mocked(requestMicrophonePermission).mockResolvedValue(true);
  serveMinutes(5);
});

const getToasts = () =>
  [jest.mocked(toast), jest.mocked(toast.error)].flatMap(({ mock }) =>
    mock.calls.map(([message]) => message),
  );

test.each<[string, Partial<VoiceCall>, () => unknown, string[], string]>([
  ['by the user', connectedState, () => press('挂断'), ['01:05'], ''],
  ['before the role has answered', { phase: 'connecting' }, () => press('取消'), ['cancelled'], ''],
  [
    "by the browser's back button",
    connectedState,
    () => act(async () => router.back()),
    ['01:05'],
    '',
  ],
  [
    'by a connection error',
    connectedState,
    () => act(async () => changeState({ phase: 'error', errorText: 'The line is gone' })),
    ['01:05'],
    'The line is gone',
  ],
  [
    'after five silent minutes',
    connectedState,
    () => act(async () => changeState({ inactivityTimedOut: true })),
    ['01:05'],
    '超过 5 分钟未讲话，通话已自动结束',
  ],
  [
    'after five silent minutes, just as the call minutes run out',
    connectedState,
    () => act(async () => changeState({ inactivityTimedOut: true, quotaExhausted: true })),
    ['01:05'],
    '超过 5 分钟未讲话，通话已自动结束',
  ],
  [
    'because the server refuses it',
    { phase: 'connecting' },
    () => act(async () => changeState({ phase: 'error', startRejected: true })),
    [],
    '',
  ],
  [
    'by the server, with minutes left',
    connectedState,
    () => act(async () => changeState({ quotaExhausted: true })),
    ['01:05'],
    '通话已结束',
  ],
])(
  'the app returns to the chat after a call ends %s',
  async (_, state, finish, records, message) => {
    const getPathname = await open();
    expect(inputs).toMatchObject({ botId: 'server-noa', autoJoin: true });
    await act(async () => changeState({ ...state, connectedAt: state.connectedAt && Date.now() }));
    await finish();
    await act(async () => {});
    expect(getPathname()).toBe('/chat');
    expect(getRecords()).toEqual(records);
    expect(getSheet().show).toBe(false);
    // The user sees at most one toast, which explains why the call has ended.
    expect(getToasts()).toEqual(message ? [i18n.t(message)] : []);
  },
);

test('the screen does not turn off at the ear in other apps, or after a call ends beneath another screen', async () => {
  const addListener = jest.spyOn(AppState, 'addEventListener');
  const getPathname = await open();
  for (const state of ['background', 'active'] as const) {
    addListener.mock.calls.forEach(([event, listener]) => event === 'change' && listener(state));
    expect(darkenAtEar).toHaveBeenLastCalledWith(state === 'active');
  }
  await act(async () => changeState({ ...connectedState, connectedAt: Date.now() }));
  expect(darkenAtEar).toHaveBeenLastCalledWith(true);
  act(() => router.push('/chat'));
  await act(async () => changeState({ inactivityTimedOut: true }));
  expect(end).toHaveBeenCalled();
  expect(darkenAtEar).toHaveBeenLastCalledWith(false);
  await act(async () => router.back());
  expect(getPathname()).toBe('/chat');
});

test('the transcript names the speakers', async () => {
  await open();
  await act(async () => changeState({ ...connectedState, connectedAt: Date.now() }));
  await press('挂断');
  const [call] = atomStore.get(callParamsAtom)!;
  expect(call!.transcriptText).toMatch(/^Noa: Hello\?\n(?!Noa).+: It is me\.$/);
});

test('the duration stays visible while the call is ending', async () => {
  await open();
  await act(async () => changeState({ ...connectedState, connectedAt: Date.now() }));
  await act(() => jest.advanceTimersByTimeAsync(5000));
  await act(async () => changeState({ phase: 'ending' }));
  expect(screen.getByText('00:05')).toBeTruthy();
});

test('a call that runs out of minutes continues after a purchase, and each segment has a record', async () => {
  await open();
  await act(async () => changeState({ ...connectedState, connectedAt: Date.now() }));
  serveMinutes(0);
  await act(async () => changeState({ quotaExhausted: true }));
  await act(async () => {});
  expect(getSheet()).toMatchObject({ show: true, callId: 'session' });
  expect(inputs.autoJoin).toBe(false);
  expect(getRecords()).toEqual(['01:05']);

  const option = { productId: 'p', minutes: 10, pirraPrice: 80 };
  await act(async () => getSheet().onPurchase(option, 'purchase'));
  expect(getSheet().show).toBe(false);
  expect(inputs.autoJoin).toBe(true);
  await act(async () => changeState({ ...connectedState, connectedAt: Date.now() }));
  await press('挂断');
  expect(getRecords()).toEqual(['01:05', '01:05']);
});

const never = new Promise<never>(() => {});
test.each([
  ['the balance', () => void mockApi({ 'GET /v1/assets/detail': () => never })],
  // The server subtracts the minutes of the call from the balance only when it stops the call.
  ['the end of the call', () => void (whenStopped = never)],
])('used-up minutes are sold again, even if the server is slow with %s', async (_, slowDown) => {
  await open();
  await act(async () => changeState({ ...connectedState, connectedAt: Date.now() }));
  slowDown();
  callSeconds = 5 * 60;
  await act(() => jest.advanceTimersByTimeAsync(callSeconds * 1000));
  callSeconds = 65;
  await act(() => jest.advanceTimersByTimeAsync(5000));
  expect(getSheet().show).toBe(true);
});

test('a touch interrupts the role once, and a screen reader can interrupt it after that', async () => {
  await open();
  await act(async () => changeState({ ...connectedState, aiState: AiDialogueState.Speaking }));
  const hint = screen.getByRole('button', { name: i18n.t('说话或点击打断') });
  // On phones, `press` fires before or after `pressOut`. In browsers, it always fires after
  // `pressOut`.
  for (const events of [
    ['pressIn', 'press', 'pressOut'],
    ['pressIn', 'pressOut', 'press'],
    // If the finger slides off the button, `press` does not fire. The role must be interrupted
    // nevertheless.
    ['pressIn', 'pressOut'],
  ]) {
    interruptAI.mockClear();
    events.forEach((event) => fireEvent(hint, event));
    expect(interruptAI).toHaveBeenCalledTimes(1);
    jest.advanceTimersByTime(1000);
    fireEvent(hint, 'press');
    expect(interruptAI).toHaveBeenCalledTimes(2);
  }
});

test('no call starts without minutes, and the chat gets no record', async () => {
  serveMinutes(0);
  const getPathname = await open();
  expect(getSheet().show).toBe(true);
  expect(inputs.autoJoin).toBe(false);
  await act(async () => getSheet().onClose());
  expect(getPathname()).toBe('/chat');
  expect(getRecords()).toEqual([]);
});

test('the app waits for a slow server instead of offering minutes', async () => {
  let answer = () => {};
  const asset = { callMinutesBalance: 5 };
  mockApi({
    'GET /v1/assets/detail': () =>
      new Promise((resolve) => (answer = () => resolve({ body: { asset } }))),
  });
  await open();
  // With a cached number of minutes, the app would stop waiting for the server after three seconds.
  // Here, no number is cached, so the app must still be waiting after five seconds.
  await act(async () => void jest.advanceTimersByTime(5000));
  expect(getSheet().show).toBe(false);
  await act(async () => answer());
  await act(async () => {});
  expect(inputs.autoJoin).toBe(true);
});

test('the user can try again after the server has failed to return the minutes', async () => {
  mockApi({ 'GET /v1/assets/detail': { status: 500 } });
  await open();
  // Wait until the app has stopped retrying the failed request.
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect(getSheet().show).toBe(false);
  expect(inputs.autoJoin).toBe(false);
  serveMinutes(5);
  await press('语音通话');
  await act(async () => {});
  expect(inputs.autoJoin).toBe(true);
});

test('the user can try again after refusing the microphone', async () => {
  jest.mocked(requestMicrophonePermission).mockResolvedValueOnce(false);
  await open();
  expect(inputs.autoJoin).toBe(false);
  await press('重试');
  await act(async () => {});
  expect(inputs.autoJoin).toBe(true);
});

test('a link to an unknown role leads back', async () => {
  expect((await open('nobody'))()).toBe('/chat');
});
