import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { SERVER_ERROR_TEXT } from '@/core/api/failures';
import { promptActionsArraySchema } from '@/model';
import { startTestBackend } from '../testing/testBackend';
import type { TestBackend, TestClient } from '../testing/testBackend';

let backend: TestBackend;
let anna: TestClient;

beforeAll(async () => {
  backend = await startTestBackend();
  anna = await backend.signIn('anna@example.com');
});
afterAll(() => backend.stop());

const submitJob = (body: object, client = anna) =>
  client.call('POST', '/v1/ai/chat/completions/async', body);

async function waitForJob(id: string, client = anna) {
  for (;;) {
    const { body } = await client.call('GET', `/v1/ai/chat/completions/details?id=${id}`);
    if (body.status !== 'pending') return body;
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
}

/** Builds a chat request with only the fields that the companion reads. */
function buildChatJob(text: string, { language = '英語', thinking = false, hasVoice = true } = {}) {
  const system = [
    `# 任务：扮演 Noa 生成回复${thinking ? '数据' : ''}`,
    thinking && '- 必需项；thoughts 中至少包含一个 type="change_tap_suffix" 的动作。',
    thinking && '### [messages]',
    hasVoice && 'voice_message',
    '# 上下文',
    '你是 Noa (female)，当前状态：',
    '角色设定：You draw ferns for field guides. You live above a bicycle shop.',
    '',
    'You never say this aloud.',
    '表达风格：Quiet.',
    thinking && '### 待处理事件',
    thinking && '1. 【对方新动态】"A day by the sea" (ID: moment-1)->react',
    thinking &&
      '2. 【对方评论了你】"Nice" (针对动态: x, 动态ID: moment-2, 评论ID: comment-9)->react',
  ];
  return {
    messages: [
      { role: 'system', content: system.filter((line) => line !== false).join('\n') },
      { role: 'user', content: text },
      {
        role: 'user',
        content: `[系统指令：必须全程使用${language}回复。]\n[当前时间：2026-01-01 10:00:00]`,
      },
    ],
  };
}

async function getAnswer(text: string, options = {}) {
  const { id } = (await submitJob(buildChatJob(text, options))).body;
  return waitForJob(id);
}

describe('the companion', () => {
  it.each([
    ['hello', 'text'],
    ['please send me a sticker', 'sticker'],
    ['I want a voice message', 'voice_message'],
    ['can you send me money?', 'transfer'],
    ['take it back!', 'recalled_message'],
    ['block me', 'ban'],
    ['change your status', 'change_status'],
    ['nudge me', 'tap'],
  ])('answers "%s" with a valid %s', async (text, type) => {
    const actions = JSON.parse((await getAnswer(text)).completion) as { type: string }[];
    expect(actions.map((action) => action.type)).toContain(type);
    const spoken = [...actions, { type: 'text', content: '' }];
    expect(promptActionsArraySchema.safeParse(spoken).error).toBeUndefined();
  });

  it('a role without a voice writes instead of sending a voice message', async () => {
    const job = await getAnswer('I left you a voice message', { hasVoice: false });
    expect(job.completion).not.toContain('voice_message');
  });

  it('answers questions from the persona, in the language that the prompt asks for', async () => {
    const { completion } = await getAnswer('Where do you live?');
    expect(completion).toContain('I live above a bicycle shop.');
    expect((await getAnswer('hello', { language: '繁體中文' })).completion).toMatch(/[一-鿿]/);
  });

  it('returns thoughts and reactions to moments if the prompt asks for them', async () => {
    const reply = JSON.parse(
      (await getAnswer('My birthday is in May', { thinking: true })).completion,
    );
    expect(reply.messages[0].type).toBe('text');
    expect(reply.thoughts).toMatchObject([
      { type: 'change_tap_suffix' },
      { type: 'create_memory', memory_content: expect.stringContaining('My birthday is in May') },
    ]);
    expect(reply.reflection).toMatchObject([
      { type: 'wx_like', id: 'moment-1' },
      { type: 'wx_comment', id: 'moment-1' },
      { type: 'wx_comment', id: 'moment-2', reply_to: 'comment-9' },
    ]);
  });

  it('returns failures and invalid replies when a tester asks for them', async () => {
    expect(await getAnswer('an empty answer, please')).toEqual({
      status: 'completed',
      completion: '',
    });
    expect((await getAnswer('a failing answer')).status).toBe('failed');
    expect((await getAnswer('a rejected answer')).status).toBe('rejected');
    const broken = (await getAnswer('some broken json')).completion as string;
    expect(() => JSON.parse(broken)).toThrow();
    const repair = [
      { role: 'system', content: 'Repair this.' },
      { role: 'user', content: broken },
    ];
    const { id } = (await submitJob({ type: 'json_fix_free', messages: repair })).body;
    expect(JSON.parse((await waitForJob(id)).completion)).toMatchObject([{ type: 'text' }]);
  });
});

it.each([
  ['the chat was cleared', 'POST', '/v1/chat/conversations/manage/clear', {}],
  ['the role was deleted', 'DELETE', '/v1/bot/:botId', {}],
  ['they were deleted', 'DELETE', '/v1/chat/messages/manage/batch', { clientMessageIds: ['cat'] }],
  ['they were recalled', 'POST', '/v1/chat/messages/manage/recall', { clientMessageId: 'cat' }],
  [
    'they were edited',
    'PUT',
    '/v1/chat/messages/manage/edit',
    { clientMessageId: 'cat', content: { type: 'text', content: 'I have a cat' } },
  ],
])('the companion does not answer from old messages after %s', async (name, method, path, body) => {
  const gina = await backend.signIn(`gina-${name.replaceAll(' ', '-')}@example.com`);
  const chats = await gina.call('POST', '/v1/chat/sync/conversations/batch-import', {});
  const { cid, botId } = chats.body.results[0];
  const ask = async (text: string): Promise<string> =>
    (await waitForJob((await submitJob({ ...buildChatJob(text), cid }, gina)).body.id, gina))
      .completion;

  await ask('My cat is called Pixel');
  const content = { type: 'text', content: 'My cat is called Pixel' };
  const sender = { senderId: gina.uid, senderType: 'USER' };
  await gina.call('POST', '/v1/chat/sync/messages/batch-import', {
    cid,
    messages: [{ clientMessageId: 'cat', clientMessageTs: 1, ...sender, content }],
  });
  expect(await ask("What's my cat's name?")).toContain('Pixel');
  await gina.call(method, path.replace(':botId', botId), { cid, ...body });
  expect(await ask("What's my cat's name?")).not.toContain('Pixel');
});

it('charges for jobs with a title, and rejects them if the balance is too low', async () => {
  const ben = await backend.signIn('ben@example.com');
  const balance = async () => (await ben.call('GET', '/v1/assets/detail')).body.asset.balance;
  const before = await balance();
  const titled = { ...buildChatJob('hi'), billTitle: 'Private chat', routingKey: 'vivid' };
  await waitForJob((await submitJob(titled, ben)).body.id, ben);
  expect(before - (await balance())).toBe(3);
  const spent = await ben.call('GET', '/v1/bills/list?limit=5&direction=outcome');
  expect(spent.body.items).toMatchObject([{ title: 'Private chat', amount: -3 }]);

  while ((await balance()) >= 3) {
    const ids = await Promise.all(Array.from({ length: 100 }, () => submitJob(titled, ben)));
    for (const { body } of ids) if (body.id) await waitForJob(body.id, ben);
  }
  const refused = await submitJob(titled, ben);
  expect([refused.status, refused.body.code]).toEqual([402, 1200]);
  expect((await submitJob(buildChatJob('hi'), ben)).status).toBe(200);
});

it('a repeated idempotency key returns the same job, and charges once', async () => {
  const [dora, emil] = [
    await backend.signIn('dora@example.com'),
    await backend.signIn('emil@example.com'),
  ];
  const ask = async (client: TestClient, idempotencyKey: string, text = 'hi'): Promise<string> => {
    const job = { ...buildChatJob(text), billTitle: 'Private chat', idempotencyKey };
    return (await submitJob(job, client)).body.id;
  };
  const balance = async () => (await dora.call('GET', '/v1/assets/detail')).body.asset.balance;
  const before = await balance();
  const first = await ask(dora, 'a');
  await waitForJob(first, dora);
  expect(await ask(dora, 'a')).toBe(first);
  expect(before - (await balance())).toBe(1);

  const others = [await ask(dora, 'b'), await ask(emil, 'a')];
  expect(new Set([first, ...others]).size).toBe(3);
  expect(before - (await balance())).toBe(2);

  // A failed job runs again if the app repeats the request with the same idempotency key, here "c".
  expect((await waitForJob(await ask(dora, 'c', 'a failing answer'), dora)).status).toBe('failed');
  expect((await waitForJob(await ask(dora, 'c'), dora)).status).toBe('completed');
  expect(before - (await balance())).toBe(3);
});

it('empty replies and replies that the app never fetches are free', async () => {
  const own = await startTestBackend();
  const cleo = await own.signIn('cleo@example.com');
  const balance = async () => (await cleo.call('GET', '/v1/assets/detail')).body.asset.balance;
  const before = await balance();
  const ask = (text: string) =>
    submitJob({ ...buildChatJob(text), billTitle: 'Private chat' }, cleo);
  await ask('hi');
  await waitForJob((await ask('hi')).body.id, cleo);
  await waitForJob((await ask('Give me an empty answer')).body.id, cleo);
  expect(await balance()).toBe(before - 2);
  own.clock.ahead += 11 * 60_000;
  expect(await balance()).toBe(before - 1);
  await own.stop();
});

it('replies that contain only JSON syntax are free', async () => {
  const answers = ['[]', '```json\n{}\n```', 'null', '{"messages":[],"thoughts":[{}]}', '[1]'];
  const server = createServer((_, response) =>
    response.end(JSON.stringify({ choices: [{ message: { content: answers[0] } }] })),
  );
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const aiUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const own = await startTestBackend({ aiUrl });
  const finn = await own.signIn('finn@example.com');
  const balance = async () => (await finn.call('GET', '/v1/assets/detail')).body.asset.balance;
  const before = await balance();
  const costs: number[] = [];
  for (; answers.length > 0; answers.shift()) {
    await waitForJob(
      (await submitJob({ ...buildChatJob('hi'), billTitle: 'Private chat' }, finn)).body.id,
      finn,
    );
    costs.push(before - (await balance()));
  }
  expect(costs).toEqual([0, 0, 0, 0, 1]);
  await own.stop();
  server.close();
});

it('a round of a group has the same price for all models, and helper jobs are free', async () => {
  const bots = (await anna.call('POST', '/v1/bot/paginate', {})).body.bots as { id: string }[];
  const members = bots.map(({ id }) => ({ memberId: id, memberType: 'BOT' }));
  const group = { name: 'Friends', members };
  const { cid } = (await anna.call('POST', '/v1/chat/conversations/create/group', group)).body;
  const readBalance = async () => (await anna.call('GET', '/v1/assets/detail')).body.asset.balance;
  const costs: number[] = [];
  for (const job of [
    { cid, routingKey: 'auto' },
    { cid, routingKey: 'vivid' },
    { type: 'character_card_free' },
  ]) {
    const before = await readBalance();
    await waitForJob(
      (await submitJob({ ...buildChatJob('hi'), ...job, billTitle: 'A title' })).body.id,
    );
    costs.push(before - (await readBalance()));
  }
  expect(costs).toEqual([2, 2, 0]);
});

it('returns the warning of a reply that was rejected because of self-harm', async () => {
  expect(await getAnswer('a self-harm answer')).toEqual({
    status: 'rejected',
    rejectWarning: 'self_harm_or_suicidal_ideation',
  });
});

it('rejects jobs for a role with outdated settings, and for a deleted one', async () => {
  const role = { nickname: 'Ada', creationMode: 'PROFESSIONAL' };
  const bot = (await anna.call('POST', '/v1/bot/', role)).body;
  const job = {
    ...buildChatJob('hi'),
    botTemplateId: bot.id,
    botSettingVersion: bot.settingVersion,
  };
  expect((await submitJob(job)).status).toBe(200);
  await anna.call('PUT', `/v1/bot/${bot.id}`, { blocked: true });
  expect((await submitJob(job)).status).toBe(200);
  await anna.call('PUT', `/v1/bot/${bot.id}`, { persona: 'You fly.' });
  expect((await submitJob(job)).body.code).toBe(1213);
  await anna.call('DELETE', `/v1/bot/${bot.id}`);
  expect((await submitJob(job)).body.code).toBe(1212);
  expect((await anna.call('PUT', `/v1/bot/${bot.id}`, { persona: 'x' })).status).toBe(410);
});

it('a job is only visible to the user who has started it', async () => {
  const eve = await backend.signIn('eve@example.com');
  const { id } = (await submitJob(buildChatJob('hi'))).body;
  const reply = await eve.call('GET', `/v1/ai/chat/completions/details?id=${id}`);
  expect(reply.status).toBe(404);
});

it('forwards jobs to a chat-completions server, and reports its failures', async () => {
  const requests: { authorization?: string; body: { model: string; messages: unknown[] } }[] = [];
  const server = createServer(async (request, response) => {
    const chunks: Buffer[] = [];
    for await (const chunk of request) chunks.push(chunk as Buffer);
    const body = JSON.parse(Buffer.concat(chunks).toString());
    requests.push({ authorization: request.headers.authorization, body });
    if (requests.length > 1) return void response.writeHead(500).end();
    response.end(JSON.stringify({ choices: [{ message: { content: '[1]' } }] }));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const aiUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const other = await startTestBackend({ aiUrl, aiKey: 'secret', aiModel: 'small' });
  const user = await other.signIn('anna@example.com');

  const first = await waitForJob((await submitJob(buildChatJob('hi'), user)).body.id, user);
  const second = await waitForJob((await submitJob(buildChatJob('hi'), user)).body.id, user);
  expect(first).toEqual({ status: 'completed', completion: '[1]' });
  expect(second).toEqual({ status: 'failed', errMsg: SERVER_ERROR_TEXT });
  expect(requests[0]).toMatchObject({
    authorization: 'Bearer secret',
    body: { model: 'small', messages: buildChatJob('hi').messages },
  });
  await other.stop();
  server.close();
});

it.each([
  ['is resumed, and charged once', 0, 'completed', 1],
  ['fails if the app no longer waits, and is free', 11 * 60_000, 'failed', 0],
])('a job that a restart has interrupted %s', async (_, downMs, status, price) => {
  const server = createServer(() => {});
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const aiUrl = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const dataDir = mkdtempSync(join(tmpdir(), 'ombrin-restart-'));
  const readBalance = async (user: TestClient) =>
    (await user.call('GET', '/v1/assets/detail')).body.asset.balance;

  const before = await startTestBackend({ dataDir, aiUrl, aiModel: 'small' });
  const user = await before.signIn('anna@example.com');
  const balance = await readBalance(user);
  const { id } = (await submitJob({ ...buildChatJob('hi'), billTitle: 'A reply' }, user)).body;
  expect(await readBalance(user)).toBe(balance - 1);
  await before.stop();

  const after = await startTestBackend({ dataDir, now: () => Date.now() + downMs });
  const again = await after.signIn('anna@example.com');
  expect(await waitForJob(id, again)).toMatchObject({ status });
  expect(await readBalance(again)).toBe(balance - price);
  await after.stop();
  server.closeAllConnections();
  server.close();
  rmSync(dataDir, { recursive: true });
});
