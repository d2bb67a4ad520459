import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { getContactDefaultValues } from '@/roles/contacts/defaults';
import { startTestBackend } from '../testing/testBackend';
import type { TestClient } from '../testing/testBackend';

jest.mock('@/core/i18n', () => ({ getAppLanguage: () => 'en' }));

interface Role {
  nickname: string;
  greeting: string;
  persona: string;
  avatar: string;
}

const readList = async (client: TestClient, path: string, more = {}): Promise<Role[]> =>
  (await client.call('POST', path, { limit: 20, ...more })).body.bots;

it.each([
  ['en', /\b(you|the|and)\b/i],
  ['zh-TW', /^[^a-z\u3040-\u30ff]*[一-鿿]/i],
  ['ja', /[\u3040-\u30ff]/],
  ['ko', /[가-힯]/],
  ['id', /\b(kamu|yang|dari|hari|apa)\b/i],
])('users of %s are offered roles in their language', async (locale, ownScript) => {
  const backend = await startTestBackend();
  const user = await backend.signIn('anna@example.com', locale);
  const friends = await readList(user, '/v1/bot/paginate');
  const published = await readList(user, '/v1/bot/creator/paginate', { languageCode: locale });
  expect(friends).toHaveLength(5);
  expect(published.length).toBeGreaterThanOrEqual(6);
  const items = `/v2/data-proxy/datasets/role_templates/items?language=${locale}`;
  const templates: (Role & { name: string; aiPersona: string })[] = (await user.call('GET', items))
    .body.data;
  const all = [
    ...friends,
    ...published,
    ...templates.map((role) => ({ ...role, nickname: role.name, persona: role.aiPersona })),
  ];
  // Each role is in only one list, so users are not offered roles that they already have.
  expect(new Set(all.map(({ nickname }) => nickname)).size).toBe(all.length);
  for (const role of all) {
    expect(role.greeting).toMatch(ownScript);
    expect(role.persona).toMatch(ownScript);
    expect((await fetch(role.avatar)).status).toBe(200);
  }
  await backend.stop();
});

it('the first friends have the same chat settings as roles that users create', async () => {
  const backend = await startTestBackend();
  const user = await backend.signIn('anna@example.com');
  const { msgRange, autoSummary, memoryCount, ...defaults } = getContactDefaultValues();
  for (const friend of await readList(user, '/v1/bot/paginate')) {
    // All settings except `momentFrequency` are the defaults for roles that users create. The first
    // friends post more often, so that the feed of a new account does not stay empty.
    expect(friend).toMatchObject({
      minReplies: msgRange[0],
      maxReplies: msgRange[1],
      enableSummary: autoSummary.enabled,
      summaryInterval: autoSummary.interval,
      contextCount: memoryCount,
      stickersFrequency: defaults.stickersFrequency,
      pokeFrequency: defaults.pokeFrequency,
      allowTransfer: defaults.allowTransfer,
      allowActionDesc: !defaults.disableActionDescription,
      momentFrequency: 'always',
    });
  }
  await backend.stop();
});

it.each([
  ['2026-03-02T22:57:30Z', 1000],
  ['2026-03-03T00:00:02Z', 400],
])('the first greetings are from the day of the sign-up at %s', async (time, pause) => {
  const signUp = Date.parse(time);
  const backend = await startTestBackend({ now: () => signUp });
  const user = await backend.signIn('anna@example.com');
  const { results } = (await user.call('POST', '/v1/chat/sync/conversations/batch-import', {}))
    .body as { results: { cid: string }[] };
  const times = await Promise.all(
    results.map(async ({ cid }) => {
      const path = `/v1/chat/messages/query/messages/actions?cid=${cid}&limit=5`;
      return (await user.call('GET', path)).body.messages[0].clientMessageTs as number;
    }),
  );
  const expected = [0, 1, 2, 3, 4].map((index) => signUp - index * pause);
  expect(times.sort((a, b) => b - a)).toEqual(expected);
  await backend.stop();
});

it('publishes no role again after a restart', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'ombrin-seed-'));
  const countRoles = async () => {
    const backend = await startTestBackend({ dataDir });
    const user = await backend.signIn('anna@example.com');
    const { length } = await readList(user, '/v1/bot/creator/paginate', { languageCode: 'ja' });
    await backend.stop();
    return length;
  };
  expect(await countRoles()).toBe(await countRoles());
  rmSync(dataDir, { recursive: true });
});
