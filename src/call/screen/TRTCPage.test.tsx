import { QueryClientProvider } from '@tanstack/react-query';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { requestMicrophone } from '@/chat';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { callParamsAtom, setContacts, store } from '@/core/state';
import { darkenAtEar } from '@/platform/call-room';
import { toast } from '@/platform/toast';
import { serveApi, storeSession } from '@/session/testing';
import { VoiceCallRechargeSheet } from '../minutes/VoiceCallRechargeSheet';
import { AiDialogueState } from '../session';
import { useTrtcCall, type CallInputs, type TrtcCall } from '../run';
import { TRTCPage } from './TRTCPage';

jest.mock('@/chat', () => ({
  requestMicrophone: jest.fn(),
  formatTranscriptText: jest.requireActual('@/chat/summary/formatTranscriptText')
    .formatTranscriptText,
}));
jest.mock('../run', () => ({ useTrtcCall: jest.fn() }));
jest.mock('../minutes/VoiceCallRechargeSheet', () => ({
  VoiceCallRechargeSheet: jest.fn(() => null),
}));
jest.mock('@/platform/call-room', () => ({ hasEarpiece: true, darkenAtEar: jest.fn() }));
// The router's own stand-in for the motion library lacks what these two need.
jest.mock('./CallFace', () => ({ CallFace: () => null }));
jest.mock('./AudioWaveform', () => ({ AudioWaveform: () => null }));
jest.mock('./playEndSound', () => ({ playEndSound: jest.fn() }));
jest.mock('expo-keep-awake', () => ({
  activateKeepAwakeAsync: async () => undefined,
  deactivateKeepAwake: async () => undefined,
}));

const session = { id: 'conversation', sessionId: 'session', uid: 'in-room' };
const talking = {
  phase: 'joined',
  remoteUserId: 'agent',
  connectedAt: 1,
  session,
  transcript: [
    { roundid: '1', sender: 'agent', text: 'Hello?', end: true },
    { roundid: '2', sender: 'in-room', text: 'It is me.', end: true },
  ],
} as Partial<TrtcCall>;
const atRest: Partial<TrtcCall> = { phase: 'idle', connectedAt: 0, transcript: [] };

/** The call as the screen sees it. */
let change: (part: Partial<TrtcCall>) => void;
let inputs: CallInputs;
const end = jest.fn(async () => {
  change({ ...atRest, phase: 'ended', session: undefined, quotaExhausted: false });
  return { duration: 65, sessionId: 'session', conversationId: 'conversation' };
});
const interruptAI = jest.fn();
function useFakeCall(given: CallInputs): TrtcCall {
  const [state, setState] = useState(atRest);
  useEffect(() => {
    inputs = given;
    change = (part) => setState((known) => ({ ...known, ...part }));
  });
  return { ...state, hangup: end, pauseSession: end, interruptAI } as unknown as TrtcCall;
}

const serveMinutes = (callMinutesBalance: number) =>
  serveApi({ 'GET /v1/assets/detail': { body: { asset: { callMinutesBalance } } } });
const getSheet = () => jest.mocked(VoiceCallRechargeSheet).mock.lastCall![0];
const getRecords = () =>
  (store.get(callParamsAtom) ?? []).map(({ callRecordAction: { status, durationText } }) =>
    status === 'connected' ? durationText : status,
  );

async function open(id = 'noa') {
  const Empty = () => null;
  const Page = () => (
    <QueryClientProvider client={queryClient}>
      <TRTCPage />
    </QueryClientProvider>
  );
  // It keeps a screen that lies beneath another one.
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
  queryClient.clear();
  storeSession('anna');
  store.set(callParamsAtom, null);
  setContacts(() => [{ id: 'noa', serverId: 'server-noa', name: 'Noa' }]);
  jest.mocked(useTrtcCall).mockImplementation(useFakeCall);
  jest.mocked(requestMicrophone).mockResolvedValue(true);
  serveMinutes(5);
});

const allToasts = () =>
  [jest.mocked(toast), jest.mocked(toast.error)].flatMap(({ mock }) =>
    mock.calls.map(([words]) => words),
  );

test.each<[string, Partial<TrtcCall>, () => unknown, string[], string]>([
  ['by the user', talking, () => press('挂断'), ['01:05'], ''],
  ['before the role came', { phase: 'connecting' }, () => press('取消'), ['cancelled'], ''],
  ['by a step back in the browser', talking, () => act(async () => router.back()), ['01:05'], ''],
  [
    'by its line',
    talking,
    () => act(async () => change({ phase: 'error', errorText: 'The line is gone' })),
    ['01:05'],
    'The line is gone',
  ],
  [
    'after five silent minutes',
    talking,
    () => act(async () => change({ inactivityTimedOut: true })),
    ['01:05'],
    '超过 5 分钟未讲话，通话已自动结束',
  ],
  [
    'by a refusal',
    { phase: 'connecting' },
    () => act(async () => change({ phase: 'error', startRejected: true })),
    [],
    '',
  ],
  [
    'by the server, with minutes left',
    talking,
    () => act(async () => change({ quotaExhausted: true })),
    ['01:05'],
    '通话已结束',
  ],
])('a call that is ended %s leads back to its chat', async (_, state, finish, records, words) => {
  const getPathname = await open();
  expect(inputs).toMatchObject({ botId: 'server-noa', autoJoin: true });
  await act(async () => change({ ...state, connectedAt: state.connectedAt && Date.now() }));
  await finish();
  await act(async () => {});
  expect(getPathname()).toBe('/chat');
  expect(getRecords()).toEqual(records);
  expect(getSheet().show).toBe(false);
  // Whatever nobody has asked for is told, once.
  expect(allToasts()).toEqual(words ? [i18n.t(words)] : []);
});

test('a call leaves other apps lit, and so does one that ends beneath another screen', async () => {
  const follow = jest.spyOn(AppState, 'addEventListener');
  await open();
  for (const state of ['background', 'active'] as const) {
    follow.mock.calls.forEach(([event, tell]) => event === 'change' && tell(state));
    expect(darkenAtEar).toHaveBeenLastCalledWith(state === 'active');
  }
  await act(async () => change({ ...talking, connectedAt: Date.now() }));
  expect(darkenAtEar).toHaveBeenLastCalledWith(true);
  act(() => router.push('/chat'));
  await act(async () => change({ inactivityTimedOut: true }));
  expect(end).toHaveBeenCalled();
  expect(darkenAtEar).toHaveBeenLastCalledWith(false);
});

test('the role remembers who said what', async () => {
  await open();
  await act(async () => change({ ...talking, connectedAt: Date.now() }));
  await press('挂断');
  const [call] = store.get(callParamsAtom)!;
  expect(call!.transcriptText).toMatch(/^Noa: Hello\?\n(?!Noa).+: It is me\.$/);
});

test('a call that runs out of minutes goes on with new ones, and each part has its record', async () => {
  await open();
  await act(async () => change({ ...talking, connectedAt: Date.now() }));
  serveMinutes(0);
  await act(async () => change({ quotaExhausted: true }));
  await act(async () => {});
  expect(getSheet()).toMatchObject({ show: true, callId: 'session' });
  expect(inputs.autoJoin).toBe(false);
  expect(getRecords()).toEqual(['01:05']);

  const option = { productId: 'p', minutes: 10, pirraPrice: 80 };
  await act(async () => getSheet().onPurchase(option, 'purchase'));
  expect(getSheet().show).toBe(false);
  expect(inputs.autoJoin).toBe(true);
  await act(async () => change({ ...talking, connectedAt: Date.now() }));
  await press('挂断');
  expect(getRecords()).toEqual(['01:05', '01:05']);
});

test('a touch interrupts the role as it comes, and so does the press of a screen reader', async () => {
  await open();
  await act(async () => change({ ...talking, aiState: AiDialogueState.Speaking }));
  const hint = screen.getByRole('button', { name: i18n.t('说话或点击打断') });
  fireEvent(hint, 'pressIn');
  expect(interruptAI).toHaveBeenCalledTimes(1);
  // The finger leaves.
  fireEvent(hint, 'press');
  expect(interruptAI).toHaveBeenCalledTimes(1);
  fireEvent(hint, 'press');
  expect(interruptAI).toHaveBeenCalledTimes(2);
});

test('nobody is called without minutes, and nothing is left of the try', async () => {
  serveMinutes(0);
  const getPathname = await open();
  expect(getSheet().show).toBe(true);
  expect(inputs.autoJoin).toBe(false);
  await act(async () => getSheet().onClose());
  expect(getPathname()).toBe('/chat');
  expect(getRecords()).toEqual([]);
});

test('a slow server does not make minutes seem used up', async () => {
  let answer = () => {};
  const asset = { callMinutesBalance: 5 };
  serveApi({
    'GET /v1/assets/detail': () =>
      new Promise((resolve) => (answer = () => resolve({ body: { asset } }))),
  });
  await open();
  // Longer than the app waits where it knows a balance.
  await act(async () => void jest.advanceTimersByTime(5000));
  expect(getSheet().show).toBe(false);
  await act(async () => answer());
  await act(async () => {});
  expect(inputs.autoJoin).toBe(true);
});

test('a server that fails does not either, and the user may try again', async () => {
  serveApi({ 'GET /v1/assets/detail': { status: 500 } });
  await open();
  // It is asked a few times.
  await act(() => jest.advanceTimersByTimeAsync(10_000));
  expect(getSheet().show).toBe(false);
  expect(inputs.autoJoin).toBe(false);
  serveMinutes(5);
  await press('语音通话');
  await act(async () => {});
  expect(inputs.autoJoin).toBe(true);
});

test('a microphone that was refused can be asked for again', async () => {
  jest.mocked(requestMicrophone).mockResolvedValueOnce(false);
  await open();
  expect(inputs.autoJoin).toBe(false);
  await press('重试');
  await act(async () => {});
  expect(inputs.autoJoin).toBe(true);
});

test('the address of an unknown role leads back', async () => {
  expect((await open('nobody'))()).toBe('/chat');
});
