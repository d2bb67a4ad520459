import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { startTestBackend } from '../testing/testBackend';
import type { Client, TestBackend } from '../testing/testBackend';
import { babble } from './babble';
import { createCallVoice } from './callVoice';
import { createHearing, openHearing } from './hearing';
import { createSpeaker } from './speechServer';
import { completeWave, getWaveLength } from './wave';

let backend: TestBackend;
let anna: Client;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

async function say(text: string, idempotencyKey?: string) {
  const speech = { text, voice: 'f001', idempotencyKey };
  const { body } = await anna.call('POST', '/v1/ai/chat/tts/async', speech);
  for (;;) {
    const job = await anna.call('GET', `/v1/ai/chat/tts/details?id=${body.id}`);
    if (job.body.status !== 'pending') return job.body;
  }
}
const getBalance = async () => (await anna.call('GET', '/v1/assets/detail')).body.asset.balance;

it('speaks, and knows how long that takes', async () => {
  const balance = await getBalance();
  const { completion } = await say('Good evening. How was your day?');
  const key = completion.slice(`${backend.url}/storage/`.length);
  expect(key).toMatch(/^tascal\/tts\//);
  const sound = Buffer.from(await (await fetch(completion)).arrayBuffer());
  const length = await anna.call('GET', `/v1/ai/chat/tts/estimate-duration?key=${key}`);
  expect(length.body.duration).toBeCloseTo(getWaveLength(sound));
  expect(length.body.duration).toBeGreaterThan(1);
  expect(await getBalance()).toBe(balance - 1);
});

it('takes money once for what is asked for again, and has another try when that failed', async () => {
  const balance = await getBalance();
  const { completion } = await say('Good night.', 'one message');
  expect((await say('Good night.', 'one message')).completion).toBe(completion);
  expect(await getBalance()).toBe(balance - 1);
  expect((await say('Good night.', 'another message')).completion).not.toBe(completion);

  expect(await say('a forbidden word', 'refused')).toMatchObject({ status: 'rejected' });
  expect(await say('a better word', 'refused')).toMatchObject({ status: 'completed' });
  expect(await getBalance()).toBe(balance - 3);
});

it('says nothing that moderation refuses, and takes nothing for it', async () => {
  const balance = await getBalance();
  expect(await say('a forbidden word')).toMatchObject({ status: 'rejected' });
  expect(await getBalance()).toBe(balance);
  const path = '/storage/tascal/tts/..%2F..%2Fbackend.db';
  expect((await backend.send('GET', path)).status).toBe(404);
});

test('a longer text takes longer, and each voice has its own pitch', () => {
  const lengths = ['今天好', '今天過得怎麼樣呢', 'Hi', 'Hello there, everybody', '…'].map((text) =>
    getWaveLength(babble(text, 'f001')),
  );
  expect(lengths[1]).toBeGreaterThan(lengths[0]!);
  expect(lengths[3]).toBeGreaterThan(lengths[2]!);
  expect(lengths[4]).toBeGreaterThan(0.3);
  expect(babble('Hi', 'f001').equals(babble('Hi', 'f002'))).toBe(false);
});

it('has a speech server say the words where one is named', async () => {
  const asked: unknown[] = [];
  const server = createServer((request, response) => {
    let body = '';
    request.on('data', (part) => (body += part));
    request.on('end', () => {
      asked.push([request.url, JSON.parse(body)]);
      response.end(asked.length === 1 ? babble('Hi', 'f001') : 'no sound');
    });
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const TTS_URL = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1/`;
  const speak = createSpeaker({ ...process.env, TTS_URL, TTS_MODEL: 'm', TTS_VOICES: 'one' });
  await speak({ text: 'Hi', voice: 'f001' });
  expect(asked).toEqual([
    ['/v1/audio/speech', { model: 'm', input: 'Hi', voice: 'one', response_format: 'wav' }],
  ]);
  await expect(speak({ text: 'Hi', voice: 'f001' })).rejects.toThrow('format');
  server.close();
});

it('has a server hear, and never makes words up', async () => {
  const asked: string[] = [];
  const server = createServer((request, response) => {
    let body = '';
    request.on('data', (part) => (body += part));
    request.on('end', () => {
      asked.push(request.url ?? '', body);
      response.end(asked.length === 2 ? '{"text":" Hello "}' : '{}');
    });
  }).listen(0, '127.0.0.1');
  await new Promise((resolve) => server.once('listening', resolve));
  const STT_URL = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1/`;
  const hear = (settings: Partial<NodeJS.ProcessEnv>) => {
    const sound = openHearing(createHearing({ ...process.env, ...settings }), 'ja').listen();
    sound.take(babble('Hello', 'f001'));
    return sound.understand(new AbortController().signal);
  };
  expect(await hear({ STT_URL, STT_MODEL: 'm' })).toBe('Hello');
  expect(asked[0]).toBe('/v1/audio/transcriptions');
  expect(asked[1]).toMatch(/name="file"; filename="speech.wav"[^]*RIFF[^]*\bja\b[^]*\bm\b/);
  await expect(hear({ STT_URL })).rejects.toThrow();
  server.close();
  expect(await hear({ STT_URL: '' })).toBeUndefined();
});

it('asks for one recording at a time, and for none that nobody needs any more', async () => {
  const asked: { wave: Buffer; answer: (words: string) => void }[] = [];
  const hearing = openHearing(
    (wave) => new Promise((answer) => asked.push({ wave, answer })),
    'en',
  );
  const [needed, dropped] = [new AbortController(), new AbortController()];
  const sound = hearing.listen();
  const say = ({ signal }: AbortController) => {
    sound.take(Buffer.alloc(320));
    return sound.understand(signal);
  };
  const words = [
    say(needed),
    say(dropped),
    say(needed),
    hearing.listen().understand(needed.signal),
  ];
  dropped.abort();
  for (const count of [1, 2, 3]) {
    await new Promise(setImmediate);
    expect(asked).toHaveLength(count);
    asked.at(-1)!.answer(`Words ${count}`);
  }
  expect(await Promise.all(words)).toEqual(['Words 1', '', 'Words 2', 'Words 3']);
  expect(asked.map(({ wave }) => wave.length - 44)).toEqual([320, 960, 0]);
});

it('goes on speaking in a call when the speech server fails', async () => {
  const log = jest.fn();
  const speak = createCallVoice({ ...process.env, TTS_URL: 'http://127.0.0.1:1' }, log);
  expect(await speak({ text: 'やあ', voice: 'f001' }, 'ja')).toEqual(babble('やあ', 'f001'));
  expect(log).toHaveBeenCalledTimes(1);
});

test('sounds from those who send while they speak get their true length', () => {
  const sound = babble('Hi', 'f001');
  const open = Buffer.from(sound);
  open.writeUInt32LE(0x7ffff024, 4);
  open.writeUInt32LE(0x7ffff000, 40);
  expect(completeWave(open)).toEqual(sound);
  expect(completeWave(sound)).toBe(sound);
});
