import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

async function startCloning(client: TestClient, name = 'me.wav'): Promise<string> {
  const path = '/qiniu/provision?type=MEDIA&corvel-project-id=x';
  const form = new FormData();
  form.append('file', new Blob(['sound'], { type: 'audio/wav' }) as never, name);
  form.append('token', (await client.call('GET', path)).body.token);
  const reply = await fetch(`${backend.url}/storage/upload`, { method: 'POST', body: form });
  const { file } = await reply.json();
  const job = await client.call('POST', '/v1/voice-clone-jobs/upload/async', { fileInfo: file });
  return job.body.id;
}
const fetchCloneJob = async (client: TestClient, id: string) =>
  (await client.call('GET', `/v1/voice-clone-jobs/details?id=${id}`)).body;
const saveVoice = (client: TestClient, jobId: string, title = 'By the fire') =>
  client.call('POST', '/v1/voice-profiles', { jobId, title });

it('creates a voice in five seconds, which can be saved, renamed and deleted', async () => {
  const anna = await backend.signIn('anna@example.com');
  const jobId = await startCloning(anna);
  expect(await fetchCloneJob(anna, jobId)).toEqual({});
  expect((await saveVoice(anna, jobId)).status).toBe(400);

  backend.clock.ahead += 5000;
  const { voiceId, previewAudioUrl } = await fetchCloneJob(anna, jobId);
  expect(await (await fetch(previewAudioUrl)).text()).toBe('sound');
  const { id } = (await saveVoice(anna, jobId)).body;
  expect((await saveVoice(anna, jobId)).status).toBe(400);

  await anna.call('PATCH', `/v1/voice-profiles/${id}`, { title: 'Sunday' });
  const { body } = await anna.call('GET', '/v1/voice-profiles?limit=10&loadMoreKey=');
  expect(body).toEqual({
    profiles: [{ id, voiceId, title: 'Sunday', previewAudioUrl }],
    loadMoreKey: '',
  });

  const readCount = async () =>
    (await anna.call('GET', '/v1/voice-profiles/stats')).body.currentCount;
  expect(await readCount()).toBe(1);
  const speak = async (spoken: string) => {
    const bot = { nickname: spoken, voiceId: spoken, voiceFrequency: 'always' };
    return (await anna.call('POST', '/v1/bot', bot)).body.id;
  };
  const bots = [await speak(voiceId), await speak('f001')];
  await anna.call('DELETE', `/v1/voice-profiles/${id}`);
  expect(await readCount()).toBe(0);
  // After the voice was deleted, its sample must no longer be available.
  expect((await fetch(previewAudioUrl)).status).toBe(404);
  const replies = await Promise.all(bots.map((bot) => anna.call('GET', `/v1/bot/${bot}`)));
  expect(replies.map(({ body }) => [body.voiceId, body.voiceFrequency])).toEqual([
    ['', 'never'],
    ['f001', 'always'],
  ]);
});

it('gives no access to recordings, jobs and voices of other users', async () => {
  const ben = await backend.signIn('ben@example.com');
  const carl = await backend.signIn('carl@example.com');
  const jobId = await startCloning(ben);
  backend.clock.ahead += 5000;
  expect((await saveVoice(carl, jobId)).status).toBe(404);
  const { id } = (await saveVoice(ben, jobId)).body;
  const path = `/v1/voice-profiles/${id}`;
  expect((await carl.call('PATCH', path, { title: 'Mine' })).status).toBe(404);
  expect((await carl.call('DELETE', path)).status).toBe(404);
  expect((await carl.call('GET', '/v1/voice-profiles')).body.profiles).toEqual([]);
});

it('fails if the name of the file contains a stage that should fail', async () => {
  const dora = await backend.signIn('dora@example.com');
  const failing = await startCloning(dora, 'fail-clone.wav');
  const endless = await startCloning(dora, 'never.wav');
  backend.clock.ahead += 60_000;
  expect((await fetchCloneJob(dora, failing)).error.stage).toBe('clone');
  expect((await saveVoice(dora, failing)).status).toBe(400);
  expect(await fetchCloneJob(dora, endless)).toEqual({});
});
