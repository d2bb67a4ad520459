/*
 * Tests voice messages through a running backend, and the synthesis and recognition functions by
 * direct calls. The backend and its one signed-in client are shared, so the balance carries over
 * from test to test, and tests about charges compare it with a value read at their start. Small
 * local HTTP servers play the speech services: they record what they are asked, and the number of
 * recorded requests decides their answer.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';
import { createPlaceholderSpeech } from './createPlaceholderSpeech';
import { createCallSpeechSynthesizer } from './callVoice';
import { createSpeechRecognizer, startCallSpeechRecognition } from './speechRecognition';
import { createSpeechSynthesizer } from './speechSynthesis';
import { fixSizesInWavHeader, getWavDurationSeconds } from './wavFile';

let backend: TestBackend;
let anna: TestClient;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

/**
 * Starts a job and asks for its details again and again until it is no longer pending. The result
 * is the whole job, so callers can check a rejected status as well as a completion.
 */
async function requestSpeech(text: string, idempotencyKey?: string) {
  const speech = { text, voice: 'f001', idempotencyKey };
  const { body } = await anna.call('POST', '/v1/ai/chat/tts/async', speech);
  for (;;) {
    const job = await anna.call('GET', `/v1/ai/chat/tts/details?id=${body.id}`);
    if (job.body.status !== 'pending') return job.body;
  }
}
const getBalance = async () => (await anna.call('GET', '/v1/assets/detail')).body.asset.balance;

it('creates a sound and returns its duration', async () => {
  const balance = await getBalance();
  const { completion } = await requestSpeech('Good evening. How was your day?');
  // The completion is the backend's address, `/storage/` and the key, so cutting off the first two
  // leaves the key that the duration route expects.
  const key = completion.slice(`${backend.url}/storage/`.length);
  expect(key).toMatch(/^tascal\/tts\//);
  const sound = Buffer.from(await (await fetch(completion)).arrayBuffer());
  const length = await anna.call('GET', `/v1/ai/chat/tts/estimate-duration?key=${key}`);
  expect(length.body.duration).toBeCloseTo(getWavDurationSeconds(sound));
  expect(length.body.duration).toBeGreaterThan(1);
  expect(await getBalance()).toBe(balance - 1);
});

it('charges a repeated request once, and retries it if the first one failed', async () => {
  const balance = await getBalance();
  const { completion } = await requestSpeech('Good night.', 'one message');
  expect((await requestSpeech('Good night.', 'one message')).completion).toBe(completion);
  expect(await getBalance()).toBe(balance - 1);
  expect((await requestSpeech('Good night.', 'another message')).completion).not.toBe(completion);

  expect(await requestSpeech('a forbidden word', 'refused')).toMatchObject({ status: 'rejected' });
  expect(await requestSpeech('a better word', 'refused')).toMatchObject({ status: 'completed' });
  // Three sounds were paid for: the first message, the one with another key, and the better word.
  // The repeated request and the rejected text leave no cost behind.
  expect(await getBalance()).toBe(balance - 3);
});

it('does not speak or charge texts that moderation refuses', async () => {
  const balance = await getBalance();
  expect(await requestSpeech('a forbidden word')).toMatchObject({ status: 'rejected' });
  expect(await getBalance()).toBe(balance);
  // The encoded slashes keep the client from resolving the dots itself. Decoded, the name would
  // lead from the sound folder two levels up, but it does not have the form of a sound's name.
  const path = '/storage/tascal/tts/..%2F..%2Fbackend.db';
  expect((await backend.send('GET', path)).status).toBe(404);
});

test('longer texts have longer sounds, and each voice has its own pitch', () => {
  const lengths = ['今天好', '今天過得怎麼樣呢', 'Hi', 'Hello there, everybody', '…'].map((text) =>
    getWavDurationSeconds(createPlaceholderSpeech(text, 'f001')),
  );
  expect(lengths[1]).toBeGreaterThan(lengths[0]!);
  expect(lengths[3]).toBeGreaterThan(lengths[2]!);
  // A text with only punctuation gets a single vowel of 0.5 seconds. The pause alone would last
  // 0.28 seconds and fail this check.
  expect(lengths[4]).toBeGreaterThan(0.3);
  // The voice does not affect the length, so the difference between these two sounds comes from
  // the pitch.
  expect(createPlaceholderSpeech('Hi', 'f001').equals(createPlaceholderSpeech('Hi', 'f002'))).toBe(
    false,
  );
});

it('uses the speech server if one is configured', async () => {
  const asked: unknown[] = [];
  const server = createServer((request, response) => {
    let body = '';
    request.on('data', (part) => (body += part));
    request.on('end', () => {
      asked.push([request.url, JSON.parse(body)]);
      // The first request gets a real WAV file and later ones get plain text, which the
      // synthesizer must refuse.
      response.end(asked.length === 1 ? createPlaceholderSpeech('Hi', 'f001') : 'no sound');
    });
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const TTS_URL = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1/`;
  const speak = createSpeechSynthesizer({
    ...process.env,
    TTS_URL,
    TTS_MODEL: 'm',
    TTS_VOICES: 'one',
  });
  await speak({ text: 'Hi', voice: 'f001' });
  // The address ends with a slash, yet the path must not contain two in a row. The unknown voice
  // `f001` is replaced by `one`, the only voice that the settings offer.
  expect(asked).toEqual([
    ['/v1/audio/speech', { model: 'm', input: 'Hi', voice: 'one', response_format: 'wav' }],
  ]);
  await expect(speak({ text: 'Hi', voice: 'f001' })).rejects.toThrow('format');
  server.close();
});

it('recognizes speech with the server from the settings, and never invents text', async () => {
  const asked: string[] = [];
  const server = createServer((request, response) => {
    let body = '';
    request.on('data', (part) => (body += part));
    request.on('end', () => {
      // Each request adds two entries, its path and its body, so a length of 2 below means the
      // first request.
      asked.push(request.url ?? '', body);
      response.end(asked.length === 2 ? '{"text":" Hello "}' : '{}');
    });
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const STT_URL = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1/`;
  const recognize = (settings: Partial<NodeJS.ProcessEnv>) => {
    const recognition = createSpeechRecognizer({ ...process.env, ...settings });
    const input = startCallSpeechRecognition(recognition, 'ja').createUtteranceRecognizer();
    input.add(createPlaceholderSpeech('Hello', 'f001'));
    return input.recognize(new AbortController().signal);
  };
  expect(await recognize({ STT_URL, STT_MODEL: 'm' })).toBe('Hello');
  expect(asked[0]).toBe('/v1/audio/transcriptions');
  // The form's parts come in the order file, language, model. `[^]*` also matches line breaks,
  // which the binary sound and the form contain.
  expect(asked[1]).toMatch(/name="file"; filename="speech.wav"[^]*RIFF[^]*\bja\b[^]*\bm\b/);
  // The second answer is `{}`. Without a text in it, recognition must fail instead of resolving to
  // an empty text.
  await expect(recognize({ STT_URL })).rejects.toThrow();
  server.close();
  // An empty address selects the local recognizer, which knows only English, so Japanese speech
  // counts as unintelligible.
  expect(await recognize({ STT_URL: '' })).toBeUndefined();
});

it('recognizes one recording at a time, and skips those that are no longer needed', async () => {
  // Keeping each promise's `answer` function lets the test decide when a recognition ends.
  const asked: { wave: Buffer; answer: (words: string) => void }[] = [];
  const recognition = startCallSpeechRecognition(
    (wave) => new Promise((answer) => asked.push({ wave, answer })),
    'en',
  );
  const [needed, dropped] = [new AbortController(), new AbortController()];
  const input = recognition.createUtteranceRecognizer();
  // All calls add to the same input, and each recording contains everything added so far: 320, 640
  // and then 960 bytes.
  const say = ({ signal }: AbortController) => {
    input.add(Buffer.alloc(320));
    return input.recognize(signal);
  };
  const words = [
    say(needed),
    say(dropped),
    say(needed),
    recognition.createUtteranceRecognizer().recognize(needed.signal),
  ];
  // The signal is read when a recording's turn comes, not when `recognize` is called, so aborting
  // after all four calls is still in time.
  dropped.abort();
  for (const count of [1, 2, 3]) {
    // Waiting for `setImmediate` lets the pending promise callbacks run first. Exactly one new
    // recording may then have arrived, because the next waits for the answer given below.
    await new Promise(setImmediate);
    expect(asked).toHaveLength(count);
    asked.at(-1)!.answer(`Words ${count}`);
  }
  expect(await Promise.all(words)).toEqual(['Words 1', '', 'Words 2', 'Words 3']);
  // Without the 44 bytes of the WAV header, the sizes show that the dropped recording of 640 bytes
  // was never passed on. The last one is empty because its recognizer received no samples.
  expect(asked.map(({ wave }) => wave.length - 44)).toEqual([320, 960, 0]);
});

it('continues to speak in a call if the speech server fails', async () => {
  const log = jest.fn();
  const speak = createCallSpeechSynthesizer({ ...process.env, TTS_URL: 'http://127.0.0.1:1' }, log);
  // The local program has no Japanese and gives up without an error, so the placeholder is used
  // and only the server's failure is logged. The placeholder contains no randomness, so it can be
  // compared byte by byte.
  expect(await speak({ text: 'やあ', voice: 'f001' }, 'ja')).toEqual(
    createPlaceholderSpeech('やあ', 'f001'),
  );
  expect(log).toHaveBeenCalledTimes(1);
});

test('corrects the length of streamed sounds', () => {
  const sound = createPlaceholderSpeech('Hi', 'f001');
  const open = Buffer.from(sound);
  // Offset 4 holds the size of the whole file after that field, and offset 40 the size of the
  // samples. The first is larger by 0x24, the 36 header bytes that it also counts.
  open.writeUInt32LE(0x7ffff024, 4);
  open.writeUInt32LE(0x7ffff000, 40);
  expect(fixSizesInWavHeader(open)).toEqual(sound);
  // A header that is already correct must give back the same buffer, not an equal copy.
  expect(fixSizesInWavHeader(sound)).toBe(sound);
});
