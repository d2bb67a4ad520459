import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { startTestBackend } from '../testing/testBackend';
import type { Client, TestBackend } from '../testing/testBackend';
import { babble } from './babble';
import { createSpeaker } from './speechServer';
import { getWaveLength } from './wave';

let backend: TestBackend;
let anna: Client;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

async function say(text: string) {
  const { body } = await anna.call('POST', '/v1/ai/chat/tts/async', { text, voice: 'f001' });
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
