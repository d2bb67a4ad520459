import {
  AiDialogueState,
  createInterruptMessageToAi,
  createTextMessageToAi,
  formatCallDuration,
  getElapsedCallDurationSeconds,
  getVoiceCallTrackPayload,
  parseAiStateMessage,
  parseAiSubtitleMessage,
} from '.';

const state = (payload: unknown) => JSON.stringify({ type: 10001, payload });
const subtitle = (payload: unknown, sender?: unknown) =>
  JSON.stringify({ type: 10000, sender, payload });

test("parses the agent's messages, and ignores all others", () => {
  expect(parseAiStateMessage(state({ state: 3, roundid: 'r', timestamp: 7 }))).toEqual({
    state: AiDialogueState.Speaking,
    roundid: 'r',
    timestamp: 7,
  });
  expect(parseAiStateMessage(state({ state: 1, roundid: 5 }))).toMatchObject({
    roundid: '',
    timestamp: 0,
  });
  const invalid = ['{', 'null', '[]', state(null), state({ state: 6 }), state({ state: '3' })];
  for (const message of [...invalid, subtitle({ text: 'Hi' })]) {
    expect(parseAiStateMessage(message)).toBeUndefined();
  }

  expect(parseAiSubtitleMessage(subtitle({ text: '', roundid: 'r', end: 'true' }, 'me'))).toEqual({
    text: '',
    start_time: '',
    end_time: '',
    roundid: 'r',
    end: false,
    sender: 'me',
  });
  for (const message of ['{', subtitle({}), subtitle('Hi'), state({ text: 'Hi' })]) {
    expect(parseAiSubtitleMessage(message)).toBeUndefined();
  }
});

test('commands contain their sender and receiver', () => {
  const address = { sender: 'me', botId: 'noa' };
  const command = JSON.parse(createTextMessageToAi(address, 'Hello'));
  expect(Object.keys(command)).toEqual(['type', 'sender', 'receiver', 'payload']);
  expect(command).toMatchObject({ type: 20000, receiver: ['noa'], payload: { message: 'Hello' } });
  expect(JSON.parse(createInterruptMessageToAi(address))).toMatchObject({
    type: 20001,
    sender: 'me',
  });
});

it.each([
  [59.9, '00:59'],
  [3600, '01:00:00'],
  [-5, '00:00'],
  [360_000, '100:00:00'],
])('formats %s seconds as %s', (seconds, text) => expect(formatCallDuration(seconds)).toBe(text));

test('the duration begins when the call is connected', () => {
  expect(getElapsedCallDurationSeconds(0, 5000)).toBe(0);
  expect(getElapsedCallDurationSeconds(9000, 5000)).toBe(0);
  expect(getElapsedCallDurationSeconds(1000, 5999)).toBe(4);
});

test('analytics properties leave out unknown values', () => {
  expect(getVoiceCallTrackPayload({})).toEqual({ page_info: { type: 'ROLE' } });
  expect(getVoiceCallTrackPayload({}, { includeContentType: true })).toMatchObject({
    content_info: { type: 'voice_call' },
  });
  const call = { roleId: 'r', roleTitle: '', callId: 'c' };
  const options = { contentInfo: { content: 'why' }, paymentInfo: { id: null, ref: 'x' } };
  expect(getVoiceCallTrackPayload(call, options)).toEqual({
    page_info: { id: 'r', type: 'ROLE' },
    content_info: { id: 'c', type: 'voice_call', content: 'why' },
    payment_info: { ref: 'x' },
  });
});
