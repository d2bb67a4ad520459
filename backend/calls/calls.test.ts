/*
 * Runs whole calls against a test backend, with a WebSocket in the role of the app, a local HTTP
 * server as the language model, and a recognizer that returns `recognizedText`. A test starts a
 * call, streams audio, and then awaits the messages from the server in their order. The fakes are
 * steered through shared variables, which must be set before the audio or command that makes the
 * backend use them. The backend and its clock are shared too: the clock is not reset between
 * tests, so each test signs in its own users and most clock changes are relative.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import type { AiConversationSession } from '@/call/session/aiConversationApi';
import type { CallMessageFromApp, CallMessageFromServer } from '@/platform/call-room/protocol';
import { getEndOfDay } from '../economy/days';
import { getWavDurationSeconds, isWavFile } from '../speech/wavFile';
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

const PATH = '/v1/ai-conversation';
const MINUTE_MS = 60_000;

let backend: TestBackend;
/**
 * The text that the fake speech recognition returns next. Undefined stands for unintelligible
 * speech.
 */
let recognizedText: string | undefined;
/** Duration of the last recording that the backend has passed to speech recognition. */
let recordingSeconds: number;
/** The messages of the last request to the model. */
let lastPrompt: { role: string; content: string }[] = [];

/** If set, the model waits for this promise before replying. */
let modelDelay: Promise<void> | undefined;

const model = createServer((request, response) => {
  let body = '';
  request.on('data', (part) => (body += part));
  request.on('end', async () => {
    // Stored before the wait, so a test can see the prompt of a request even while `modelDelay`
    // holds back its answer.
    lastPrompt = JSON.parse(body).messages;
    await modelDelay;
    // Two sentences, so that the role speaks the reply as two sounds with a growing transcript.
    const message = { content: 'I am Noa. Who are you?' };
    response.end(JSON.stringify({ choices: [{ message }] }));
  });
});

beforeAll(async () => {
  // Port 0 lets the system choose a free port. The server must be listening before
  // `model.address()` is read below.
  await new Promise<void>((resolve) => model.listen(0, '127.0.0.1', resolve));
  backend = await startTestBackend({
    speechRecognition: async (wave) => {
      recordingSeconds = getWavDurationSeconds(wave);
      return recognizedText;
    },
    aiUrl: `http://127.0.0.1:${(model.address() as AddressInfo).port}`,
    accessTokenSeconds: 7 * 24 * 3600,
  });
});
afterAll(async () => {
  await backend.stop();
  model.close();
});
// Runs even if a test fails halfway, so fake timers cannot leak into the next test.
afterEach(() => jest.useRealTimers());

const llmConfig = {
  systemPrompt: 'You are Noa.',
  userMessages: [{ role: 'user', content: 'Call me!' }],
};

/**
 * Creates a new bot for each call and returns the whole response, so that tests can also check a
 * refusal by its status. The call has no connection until `enter` is called.
 */
async function start(client: TestClient, languageCode = 'en') {
  const bot = await client.call('POST', '/v1/bot', { nickname: 'Noa', languageCode });
  return client.call('POST', `${PATH}/start`, { botId: bot.body.id, llmConfig });
}

function connect(url: string, origin?: string): WebSocket {
  const socket = new WebSocket(`${url.replace('http', 'ws')}${PATH}/room`, { origin });
  // Ignore errors. The tests wait for the event `close`, which follows each error.
  socket.on('error', () => {});
  return socket;
}

/**
 * Enters the room of a call. After a lost connection, `received` is the number of messages that the
 * app already has.
 */
async function enter(session: AiConversationSession, url = backend.url, received = 0) {
  const socket = connect(url);
  await once(socket, 'open');
  const receivedMessages: CallMessageFromServer[] = [];
  // Listens before `enter` is sent, so that no answer is missed. Messages wait in this array until
  // a test asks for them.
  socket.on('message', (data) => receivedMessages.push(JSON.parse(String(data))));
  const send = (message: CallMessageFromApp) => socket.send(JSON.stringify(message));
  const { uid: userId = '', userSig, roomId, sdkAppId } = session;
  send({ type: 'enter', userId, userSig, roomId, sdkAppId, received });

  /** Resolves to the next message of this type, and drops all messages before it. */
  const next = async <Type extends CallMessageFromServer['type']>(type: Type) => {
    // Takes messages from the queue, and waits for another one only if the queue is empty. Because
    // other types are dropped on the way, tests must ask in the order of sending: after
    // `next('play')`, the reports that came before the sound are gone. If the message never comes,
    // the test runs into its timeout.
    for (;;) {
      const message = receivedMessages.shift();
      if (!message) await once(socket, 'message');
      else if (message.type === type)
        return message as Extract<CallMessageFromServer, { type: Type }>;
    }
  };
  return {
    socket,
    send,
    next,
    /** Resolves to the next transcript, or to the next state of the agent as a number. */
    nextReport: async () => {
      // Also drops messages that are not commands, so a test that needs the id of a sound must
      // call `next('play')` before it asks for the next report.
      const { type, sender, payload } = JSON.parse((await next('command')).message);
      return type === 10001 ? payload.state : { sender, text: payload.text, end: payload.end };
    },
    // Sends chunks of 3200 bytes, which are 1600 samples or 100 ms at 16 kHz. Every second sample
    // stays 0, so volume 3000 has a root mean square of about 2121, well above the detector's
    // limit of 300. The chunks go out without waiting, because the detector measures speech and
    // pauses by the length of the audio, not by the clock.
    speak: (seconds: number, volume = 3000) => {
      const samples = Buffer.alloc(3200);
      for (let offset = 0; offset < samples.length; offset += 4)
        samples.writeInt16LE(volume, offset);
      for (let part = 0; part < seconds * 10; part += 1) socket.send(samples);
    },
  };
}

/**
 * Consumes the first state, 1 (listening), so that the next report a test reads is the first one
 * caused by its own actions.
 */
async function startCall(name: string) {
  const client = await backend.signIn(`${name}@example.com`);
  const session = (await start(client)).body;
  const room = await enter(session);
  const { userId: agentId } = await room.next('memberEntered');
  expect(await room.nextReport()).toBe(1);
  return { client, session, agentId, ...room };
}

/** Returns the free minutes that were used today, and the bought minutes that are left. */
async function readMinutes(client: TestClient) {
  const { asset } = (await client.call('GET', '/v1/assets/detail')).body;
  return [asset.dailyAssets[0].callMinutesUsed, asset.callMinutesBalance];
}

/**
 * Longer than the 600 ms that end a turn. The sixth silent chunk completes the long pause, and the
 * seventh already precedes the next turn.
 */
const PAUSE_SECONDS = 0.7;

test('the role replies to a question aloud, and the app gets both transcripts', async () => {
  const { session, agentId, speak, next, nextReport, send } = await startCall('anna');
  recognizedText = 'Who is there?';
  speak(PAUSE_SECONDS, 0);
  speak(1);
  speak(PAUSE_SECONDS, 0);
  // Thinking is reported before the recognized text is awaited, so state 2 comes before the user's
  // transcript.
  expect(await nextReport()).toBe(2);
  expect(await nextReport()).toEqual({ sender: session.uid, text: recognizedText, end: true });
  expect(await nextReport()).toBe(3);
  expect(lastPrompt).toEqual([
    { role: 'system', content: llmConfig.systemPrompt },
    ...llmConfig.userMessages,
    { role: 'user', content: recognizedText },
  ]);

  expect(await nextReport()).toEqual({ sender: agentId, text: 'I am Noa.', end: false });
  const { id, url } = await next('play');
  expect(isWavFile(Buffer.from(await (await fetch(url)).arrayBuffer()))).toBe(true);
  // The role does not go on to its second sentence until the app confirms that the first one was
  // played.
  send({ type: 'played', id });
  const answer = { sender: agentId, text: 'I am Noa. Who are you?', end: true };
  expect(await nextReport()).toEqual(answer);
  send({ type: 'played', id: (await next('play')).id });
  expect([await nextReport(), await nextReport()]).toEqual([5, 1]);
  // A sound can be found only while it is the one being played, so the first address no longer
  // works.
  expect((await fetch(url)).status).toBe(404);
});

test('the user can interrupt the role, and the dialogue keeps what the role had said', async () => {
  const { client, session, agentId, speak, next, nextReport, send } = await startCall('ben');
  await client.call('POST', `${PATH}/speak`, {
    sessionId: session.sessionId,
    text: 'Hello! It is me.',
  });
  await next('play');
  // Wait until the user has heard the beginning of the role's speech.
  await new Promise((resolve) => setTimeout(resolve, 400));
  // These 300 ms stay below the 500 ms that interrupt, and began more than 300 ms after the role
  // started to speak. They count as a reaction and get no reply. The 600 ms that follow form a new
  // turn and interrupt the role at their fifth chunk.
  speak(0.3);
  speak(PAUSE_SECONDS, 0);
  speak(0.6);
  await next('hush');
  // The transcript is sent again with `end: true`, because the reply was cut off before its last
  // sentence. Only the sentence that had begun to play enters the dialogue.
  expect(await nextReport()).toEqual({ sender: agentId, text: 'Hello!', end: true });
  expect([await nextReport(), await nextReport()]).toEqual([4, 1]);

  // Still in time, because recognition starts only after 300 ms of silence.
  recognizedText = 'Wait!';
  speak(PAUSE_SECONDS, 0);
  await next('play');
  expect(lastPrompt.slice(-2)).toEqual([
    { role: 'assistant', content: 'Hello!' },
    { role: 'user', content: 'Wait!' },
  ]);
  const command = (type: number, payload: object) =>
    send({ type: 'command', cmdId: 2, message: JSON.stringify({ type, payload }) });
  command(20001, {});
  await next('hush');
  command(20000, { message: 'Say something.' });
  await next('play');
  expect(lastPrompt.at(-1)).toEqual({ role: 'user', content: 'Say something.' });
});

test('the user can pause within a sentence, and add to it before the role replies', async () => {
  const { speak, next, nextReport } = await startCall('bob');
  lastPrompt = [];
  recognizedText = 'I have';
  speak(1);
  // Lies between the short pause of 300 ms and the long one of 600 ms. The role begins to prepare
  // a reply, cancels it when speech continues, and keeps both parts in one turn, so just one
  // transcript follows.
  speak(0.4, 0);
  recognizedText = 'I have a dog';
  speak(0.5);
  speak(PAUSE_SECONDS, 0);
  expect(await nextReport()).toBe(2);
  expect(await nextReport()).toMatchObject({ text: recognizedText });
  await next('play');
  // The user continues immediately after the role has begun to speak. This is too early for a
  // reaction such as "hm", so the role must stop and reply, even though the speech is short.
  recognizedText = 'and a cat';
  speak(0.3);
  speak(PAUSE_SECONDS, 0);
  await next('hush');
  await next('play');
  // The role's interrupted words are not between these messages. The prompt is put together as
  // soon as the text is recognized, and only afterwards does the new reply stop the old one and
  // add its spoken part to the dialogue.
  expect(lastPrompt.slice(-2).map(({ content }) => content)).toEqual(['I have a dog', 'and a cat']);
});

test('a cough after a question does not prevent the reply', async () => {
  const { speak, next, nextReport } = await startCall('bea');
  let answer = () => {};
  // Keeps the role thinking, so that the cough arrives while the question has no reply yet.
  modelDelay = new Promise((resolve) => (answer = resolve));
  recognizedText = 'Who are you?';
  speak(1);
  speak(PAUSE_SECONDS, 0);
  expect([await nextReport(), await nextReport()]).toEqual([
    2,
    expect.objectContaining({ text: recognizedText }),
  ]);
  recognizedText = '';
  speak(0.6);
  speak(PAUSE_SECONDS, 0);
  // The sound lasts 600 ms, so it interrupts the thinking role (4, 1). Its text is empty, but the
  // last message of the dialogue is still the user's question, so the role thinks again (2).
  expect([await nextReport(), await nextReport(), await nextReport()]).toEqual([4, 1, 2]);
  answer();
  modelDelay = undefined;
  await next('play');
  expect(lastPrompt.at(-1)).toEqual({ role: 'user', content: 'Who are you?' });
});

test('unintelligible speech has no transcript, and the role says that it did not understand', async () => {
  const { agentId, speak, nextReport } = await startCall('cleo');
  lastPrompt = [];
  recognizedText = undefined;
  speak(1);
  speak(PAUSE_SECONDS, 0);
  expect([await nextReport(), await nextReport()]).toEqual([2, 3]);
  expect(await nextReport()).toMatchObject({
    sender: agentId,
    text: expect.stringContaining('cannot make out'),
  });
  // The apology is a fixed text for the language, so the model is not asked.
  expect(lastPrompt).toEqual([]);
});

test('a role with an unknown language can speak', async () => {
  const client = await backend.signIn('dan@example.com');
  const session = (await start(client, 'no_such')).body;
  const { next } = await enter(session);
  await next('memberEntered');
  await client.call('POST', `${PATH}/speak`, { sessionId: session.sessionId, text: 'Hello!' });
  await next('play');
});

describe('minutes', () => {
  it('are charged once, free ones of that day first, and never to a later balance', async () => {
    backend.clock.ahead = getEndOfDay(Date.now()) - Date.now() - 1.5 * MINUTE_MS;
    const { client, session } = await startCall('dora');
    const sendHeartbeat = async () =>
      (await client.call('POST', `${PATH}/heartbeat`, { id: session.id })).body
        .remainingCallMinutes;
    await client.call('POST', '/v1/store/purchase', { productId: 'call-10' });
    expect(await readMinutes(client)).toEqual([1, 10]);
    // A second heartbeat at the same time charges nothing more.
    expect([await sendHeartbeat(), await sendHeartbeat()]).toEqual([15, 15]);

    // The call began 1.5 minutes before the end of the day, so its minutes start at -1.5, -0.5,
    // 0.5 and 1.5.
    backend.clock.ahead += 3 * MINUTE_MS;
    // Four minutes were charged. Two of them were before midnight, so only two free minutes of the
    // new day are used.
    expect([await sendHeartbeat(), await readMinutes(client)]).toEqual([14, [2, 10]]);
    // A heartbeat at an earlier time must neither refund minutes nor cause them to be charged
    // again.
    backend.clock.ahead -= 2 * MINUTE_MS;
    await sendHeartbeat();
    backend.clock.ahead += 2 * MINUTE_MS;
    expect(await readMinutes(client)).toEqual([2, 10]);

    backend.clock.ahead += 60 * MINUTE_MS;
    expect([await sendHeartbeat(), await readMinutes(client)]).toEqual([0, [5, 0]]);
    // The call has outlasted the balance by far. Minutes bought afterwards must stay untouched
    // when it is stopped, even twice.
    await client.call('POST', '/v1/store/purchase', { productId: 'call-10' });
    const stop = () => client.call('POST', `${PATH}/stop`, { id: session.id, duration: 0 });
    expect([(await stop()).status, (await stop()).status]).toEqual([200, 200]);
    expect(await readMinutes(client)).toEqual([5, 10]);
  });

  it('continue after a lost connection', async () => {
    const { client, session, socket } = await startCall('gus');
    backend.clock.ahead += 1.5 * MINUTE_MS;
    socket.terminate();
    await (await enter(session)).next('memberEntered');
    expect(await readMinutes(client)).toEqual([2, 0]);
    // The call has now lasted 2.25 minutes, so its third minute has begun. Entering again did not
    // start a new count.
    backend.clock.ahead += 0.75 * MINUTE_MS;
    await client.call('POST', `${PATH}/heartbeat`, { id: session.id });
    expect(await readMinutes(client)).toEqual([3, 0]);
  });

  it('are required for a call, and charged from the moment when the user enters', async () => {
    const client = await backend.signIn('eve@example.com');
    const { id } = (await start(client)).body;
    backend.clock.ahead += 10 * MINUTE_MS;
    // The user never entered the room, so nothing is charged, whatever duration the app claims.
    await client.call('POST', `${PATH}/stop`, { id, duration: 600 });
    expect(await readMinutes(client)).toEqual([0, 0]);

    const { next } = await enter((await start(client)).body);
    await next('memberEntered');
    backend.clock.ahead += 10 * MINUTE_MS;
    expect((await start(client)).status).toBe(402);
  });
});

test('other users cannot enter a call', async () => {
  const { client, session, next } = await startCall('finn');
  const stranger = await backend.signIn('stranger@example.com');
  const asks: [string, string, object?][] = [
    ['POST', 'heartbeat', { id: session.id }],
    ['POST', 'speak', { sessionId: session.sessionId, text: 'Hi' }],
    ['GET', `session/${session.sessionId}/transcripts`],
  ];
  for (const [method, path, body] of asks) {
    expect((await stranger.call(method, `${PATH}/${path}`, body)).status).toBe(404);
    // The same request succeeds for the owner, which shows that the 404 is due to the user and not
    // to a wrong path or body.
    expect((await client.call(method, `${PATH}/${path}`, body)).status).toBe(200);
  }
  await stranger.call('POST', `${PATH}/stop`, { id: session.id, duration: 0 });
  expect((await client.call('GET', `${PATH}/session`)).body).toEqual(session);

  const bot = await client.call('POST', '/v1/bot', { nickname: 'Noa' });
  for (const botId of [bot.body.id, 'unknown']) {
    expect((await stranger.call('POST', `${PATH}/start`, { botId, llmConfig })).status).toBe(400);
  }

  const wrong = await enter({ ...session, userSig: 'guessed' });
  expect(await wrong.next('refused')).toEqual({ type: 'refused', code: -1 });
  const foreign = connect(backend.url, 'https://example.com');
  const [, reply] = await once(foreign, 'unexpected-response');
  expect(reply.statusCode).toBe(403);

  // A new call of the same user closes the earlier one, whose room then refuses even the right
  // session.
  await start(client);
  expect(await next('closed')).toEqual({ type: 'closed', reason: 1 });
  expect(await (await enter(session)).next('refused')).toBeDefined();
});

test('a user who has lost the connection can return within 15 seconds', async () => {
  // Network and promises need these to stay real. Timeouts are faked, so the test can skip the
  // waiting time.
  const others = ['nextTick', 'setImmediate', 'queueMicrotask', 'Date', 'performance'] as const;
  jest.useFakeTimers({ doNotFake: [...others] });
  const { client, session, socket } = await startCall('gina');
  const isRunning = async () =>
    (await client.call('GET', `${PATH}/session`)).body.id === session.id;
  const loseConnection = async (lost: WebSocket) => {
    lost.terminate();
    await once(lost, 'close');
    // This request ensures that the server has noticed the lost connection before the test
    // continues.
    expect(await isRunning()).toBe(true);
  };

  await loseConnection(socket);
  jest.advanceTimersByTime(14_000);
  const newConnection = await enter(session);
  await newConnection.next('memberEntered');
  // 28 seconds after the first loss, the call must still run: returning has cancelled the first
  // deadline, and the next loss starts a full new one.
  jest.advanceTimersByTime(14_000);
  await loseConnection(newConnection.socket);
  jest.advanceTimersByTime(15_000);
  expect(await isRunning()).toBe(false);
});

test('after a lost connection, the missing messages follow, and none arrives twice', async () => {
  const { client, session, socket, speak, next } = await startCall('ida');
  const { sessionId } = session;
  await client.call('POST', `${PATH}/speak`, { sessionId, text: 'Are you there?' });
  await next('play');
  speak(0.4);
  socket.terminate();

  // Connect again, as if the app had received only the first two messages. The server must continue
  // with the third one.
  const newConnection = await enter(session, backend.url, 2);
  const { received } = await newConnection.next('entered');
  expect(await newConnection.nextReport()).toBe(3);
  expect(await newConnection.nextReport()).toMatchObject({ text: 'Are you there?' });
  await newConnection.next('play');
  recognizedText = 'I am!';
  // Sends only the part of one second of speech that the server has not received. If it has 4
  // chunks, 0.6 seconds remain.
  newConnection.speak(1 - received / 10);
  await newConnection.next('hush');
  newConnection.speak(PAUSE_SECONDS, 0);
  await newConnection.next('play');
  // One second of speech plus the 0.3 seconds of silence after which recognition starts. A chunk
  // lost or received twice would change this by 0.1.
  expect(recordingSeconds).toBeCloseTo(1.3);
});

test('closing the backend during a call charges its minutes', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'ombrin-calls-'));
  const before = await startTestBackend({ dataDir });
  const client = await before.signIn('hal@example.com');
  const { socket, next } = await enter((await start(client)).body, before.url);
  await next('memberEntered');
  before.clock.ahead = MINUTE_MS;
  await Promise.all([before.stop(), once(socket, 'close')]);

  const after = await startTestBackend({ dataDir });
  // The second backend reads the same directory, so the minutes must have been saved on closing.
  // After one full minute, the second has begun.
  expect(await readMinutes(await after.signIn('hal@example.com'))).toEqual([2, 0]);
  await after.stop();
  rmSync(dataDir, { recursive: true });
});
