/*
 * Tests the community endpoints over HTTP, from the first free generation to charges, refunds,
 * comments and hidden posts. `openCommunity` starts a backend, signs in a user and returns helpers
 * bound to that user's first role. Generation is a background job: the POST only starts it, and
 * the helpers then poll until the status is no longer `GENERATING`. Simulated faults decide how
 * long a job takes and whether it fails. Started backends are kept in a shared list, so that they
 * are stopped even if an expectation fails.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { openDatabase } from '../database/openDatabase';
import type { BackendOptions, SimulatedFault } from '../index';
import { startTestBackend } from '../testing/testBackend';

/**
 * Without a `status`, these jobs are delayed but still succeed. A `times` of 0 does not switch the
 * delay off: the restart test needs it to hold a job open.
 */
const quickJobs: SimulatedFault = {
  path: '/v1/ai-community/*',
  method: 'JOB',
  times: 0,
  delay: 20,
};
/** Delays jobs so much that they are still running at the end of the test. */
const endlessJobs: SimulatedFault = { ...quickJobs, delay: 60_000 };

interface Line {
  id: string;
  author: { identity: { type: string; id: string }; nickname: string; avatar: string };
  createdAt: string;
}
type Post = Line & { text: string; commentCount: number; displayCommentCount: number };

/**
 * Holds the backends that are still running. A test that stops one itself must remove it first, or
 * `afterEach` would stop it again.
 */
let stopBackends: (() => Promise<void>)[] = [];
afterEach(async () => {
  await Promise.all(stopBackends.map((stop) => stop()));
  stopBackends = [];
});

/** Signs in a user and returns helpers for the community of their first role. */
async function openCommunity({
  locale = 'en',
  ...options
}: BackendOptions & { locale?: string } = {}) {
  // The options come last, so `faults` from a test replace `quickJobs` instead of adding to them.
  const backend = await startTestBackend({ faults: [quickJobs], ...options });
  stopBackends.push(backend.stop);
  const user = await backend.signIn('anna@example.com', locale);
  const [bot] = (await user.call('POST', '/v1/bot/paginate', { limit: 20 })).body.bots;
  const call = async (method: string, path = '', body?: object) =>
    user.call(method, `/v1/ai-community/${bot.id}${path}`, body);
  const get = async (path = '') => (await call('GET', path)).body;
  const readBalance = async () =>
    (await user.call('GET', '/v1/assets/detail')).body.asset.balance as number;
  // Polls every 10 ms without a limit of its own. With `endlessJobs` it would wait until the test
  // times out, so use `call` there.
  const end = async () => {
    for (;;) {
      const { status } = await get();
      if (status !== 'GENERATING') return status as string;
      await new Promise((resolve) => setTimeout(resolve, 10));
    }
  };
  // Returns the final community status as a string, or the HTTP status as a number if the request
  // was refused. Only `'IDLE'` means success.
  const generate = async (mode = 'MIXED') => {
    const { status } = await call('POST', '/posts/generate', { mode });
    return status === 200 ? end() : status;
  };
  const readPosts = async (path = '/posts') => (await get(path)).items as Post[];
  const stop = async () => {
    stopBackends = stopBackends.filter((other) => other !== backend.stop);
    await backend.stop();
  };
  return { backend, stop, user, bot, call, get, readBalance, end, generate, readPosts };
}

const isByRole = ({ author }: Line) => author.identity.type === 'BOT';

// The `zh-TW` pattern needs a Han character with no kana before it. Indonesian has plain Latin
// letters, so common whole words identify it.
it.each([
  ['en', /[a-z]/],
  ['zh-TW', /^[^\u3040-\u30ff]*[一-鿿]/],
  ['ja', /[\u3040-\u30ff]/],
  ['ko', /[가-힯]/],
  ['id', /\b(aku|yang|itu|di|ini|kamu)\b/i],
])('the first posts in %s are free, complete and in the right language', async (locale, own) => {
  const { bot, get, call, generate, readPosts, readBalance } = await openCommunity({ locale });
  const balance = await readBalance();
  expect(await get()).toMatchObject({
    status: 'UNINITIALIZED',
    generationPricing: { postsFree: { canUseFreeNow: true } },
  });
  expect(await generate()).toBe('IDLE');
  expect(await readBalance()).toBe(balance);
  expect((await get()).generationPricing.postsFree.canUseFreeNow).toBe(false);

  const posts = await readPosts();
  const { length: roleCount } = posts.filter(isByRole);
  expect([1, 2]).toContain(roleCount);
  expect([4, 5]).toContain(posts.length - roleCount);
  expect(posts.some(({ text }) => text.includes(`@${bot.nickname}`))).toBe(true);
  const times = posts.map(({ createdAt }) => Date.parse(createdAt));
  expect(times).toEqual(times.toSorted((a, b) => b - a));
  expect(posts.map(({ text }) => text).join(' ')).toMatch(own);
  for (const post of posts) {
    // A brace would be left over from a `{name}` placeholder that was not filled in, or from raw
    // JSON.
    expect(post.text).not.toContain('{');
    expect((await fetch(post.author.avatar)).status).toBe(200);
    expect(post.displayCommentCount).toBeGreaterThan(post.commentCount);
    const comments = (await call('GET', `/posts/${post.id}/comments?limit=50`)).body;
    expect(comments.items).toHaveLength(post.commentCount);
    expect(post.commentCount).toBeGreaterThanOrEqual(3);
    expect(Date.parse(comments.items[0].createdAt)).toBeGreaterThanOrEqual(
      Date.parse(post.createdAt),
    );
  }
});

it('charges each generation once, and only if it succeeds', async () => {
  // Used up in this order: the first job fails, the next two succeed, and the fourth is still
  // running when the test ends.
  const faults: SimulatedFault[] = [
    { ...quickJobs, times: 1, status: 500 },
    { ...quickJobs, times: 2 },
    endlessJobs,
  ];
  const { backend, get, call, generate, readPosts, readBalance } = await openCommunity({ faults });
  const balance = await readBalance();
  expect(await generate()).toBe('FAILED');
  expect((await get()).generationPricing.postsFree.canUseFreeNow).toBe(true);
  expect(await generate()).toBe('IDLE');
  expect(await readBalance()).toBe(balance);
  const firstPosts = await readPosts();

  expect(await generate()).toBe('IDLE');
  // After ten minutes, the server refunds AI results that the app has not fetched. Posts are not
  // refunded, because the server has already stored them.
  backend.clock.ahead += 11 * 60_000;
  // Of the two successful generations, only the second costs 10. A refund would have brought the
  // balance back to its initial value.
  expect(await readBalance()).toBe(balance - 10);
  // New posts are listed above the old posts, and no text is repeated.
  const all = await readPosts();
  expect(all.length).toBe(10);
  // At least five new posts must stand above the newest old one. If that one is missing,
  // `findIndex` returns -1 and fails too.
  expect(all.findIndex(({ id }) => id === firstPosts[0]?.id)).toBeGreaterThanOrEqual(5);
  expect(new Set(all.map(({ text }) => text)).size).toBe(10);

  // The job of the accepted request does not end, so the other request must meet a running
  // generation and get 409. Either of them may win, hence the sorting.
  const responses = await Promise.all([1, 2].map(() => call('POST', '/posts/generate', {})));
  expect(responses.map(({ status }) => status).sort()).toEqual([200, 409]);
  // The charge is made at the start, before there is a result: 10 for the earlier generation and
  // 10 for this one.
  expect(await readBalance()).toBe(balance - 20);
});

it('refunds a generation that a restart has interrupted, and refuses users who cannot pay', async () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'ombrin-community-'));
  const before = await openCommunity({ dataDir });
  const balance = await before.readBalance();
  // Uses up the free generation, so that the interrupted one below has a price to refund.
  await before.generate();
  await before.stop();

  const interrupted = await openCommunity({ dataDir, faults: [endlessJobs] });
  expect((await interrupted.call('POST', '/posts/generate', {})).status).toBe(200);
  expect(await interrupted.readBalance()).toBe(balance - 10);
  await interrupted.stop();

  const after = await openCommunity({ dataDir });
  expect((await after.get()).status).toBe('FAILED');
  expect(await after.readBalance()).toBe(balance);
  // Brings the status back from `FAILED` to `IDLE`, which the last expectation relies on.
  await after.generate();
  await after.stop();

  // The backend must be stopped before its database is edited. Credits drop to 9 and debits
  // disappear, because the refusal needs a balance below the price of 10.
  const database = openDatabase(join(dataDir, 'backend.db'));
  database.prepare('UPDATE bills SET amount = 9 WHERE amount > 0').run();
  database.prepare('DELETE FROM bills WHERE amount < 0').run();
  database.close();
  const withoutMoney = await openCommunity({ dataDir });
  const refusal = await withoutMoney.call('POST', '/posts/generate', {});
  expect(refusal).toMatchObject({ status: 402, body: { code: 1200 } });
  expect((await withoutMoney.get()).status).toBe('IDLE');
  rmSync(dataDir, { recursive: true, force: true });
}, 30_000);

it('keeps the valid posts if a model also returns invalid ones', async () => {
  // Only the first comment is valid: the second has no text, and the third is not an object.
  const comments = [{ author: 'June', text: 'Me too' }, { author: 'June' }, null];
  // Two of these survive. The role is recognized despite the `@` and the trailing space. The blank
  // text is empty after trimming and the `null` author is not a string, so both posts are dropped.
  // An unknown author is kept as a neighbour, and `comments: null` becomes an empty list.
  const posts = [
    { author: '@noa ', text: 'Tea is ready', comments },
    { author: 'June', text: ' ', comments },
    { author: null, text: 'Who am I?' },
    { author: 'Somebody', text: 'No comment', comments: null },
  ];
  const content = `Here you are: ${JSON.stringify({ posts })} Enjoy!`;
  const model = createServer((_, response) =>
    response.end(JSON.stringify({ choices: [{ message: { content } }] })),
  );
  await new Promise<void>((resolve) => model.listen(0, '127.0.0.1', resolve));
  const { port } = model.address() as AddressInfo;
  const { generate, readPosts } = await openCommunity({ aiUrl: `http://127.0.0.1:${port}/v1` });
  expect(await generate()).toBe('IDLE');
  const written = await readPosts();
  expect(written.map(({ text, commentCount }) => [text, commentCount])).toEqual([
    ['Tea is ready', 1],
    ['No comment', 0],
  ]);
  expect(written.map(isByRole)).toEqual([true, false]);
  model.close();
});

it('never repeats a post, and charges nothing when there are no new ones', async () => {
  const { generate, readBalance, get } = await openCommunity();
  const balance = await readBalance();
  let batches = 0;
  while ((await generate()) === 'IDLE') batches += 1;
  expect(batches).toBeGreaterThan(12);
  // The first batch is free and the final, failed attempt costs nothing, so 13 batches would cost
  // 120.
  expect(await readBalance()).toBe(balance - 10 * (batches - 1));
  const texts: string[] = [];
  for (let cursor = ''; ;) {
    const page = await get(`/posts${cursor}`);
    texts.push(...(page.items as Post[]).map(({ text }) => text));
    if (!page.nextCursor) break;
    cursor = `?cursor=${page.nextCursor}`;
  }
  expect(new Set(texts).size).toBe(texts.length);
}, 30_000);

it('generates posts by the role only, or by its neighbours only', async () => {
  const { generate, readPosts, call, get } = await openCommunity();
  await generate('CHARACTER');
  const own = await readPosts();
  expect(own.every(isByRole)).toBe(true);
  await generate('NPC');
  expect((await readPosts()).filter(isByRole)).toEqual(own);
  expect(await readPosts('/character/posts')).toEqual(own);
  const { body } = await call('PATCH', '/settings', { settings: { autoRefreshNpcPosts: true } });
  expect(body).toEqual(await get());
  // `autoRefreshBotPosts` must stay off, because automatic posts by the role cost money, and the
  // request has not turned them on.
  expect(body.settings).toEqual({ autoRefreshBotPosts: false, autoRefreshNpcPosts: true });
});

it('posts can be liked, marked as favorites, commented on up to a limit, and hidden', async () => {
  const { backend, user, call, get, generate, end, readPosts, readBalance } = await openCommunity();
  await generate();
  const [post] = await readPosts();
  const path = `/posts/${post?.id}`;
  const { likeCount } = await get(path);
  const like = { likedByMe: true, likeCount: likeCount + 1 };
  expect((await call('PUT', `${path}/like`, {})).body).toEqual(like);
  expect((await call('PUT', `${path}/like`, {})).body).toEqual(like);
  expect((await call('DELETE', `${path}/like`)).body).toEqual({ likedByMe: false, likeCount });
  expect((await call('PUT', `${path}/favorite`, {})).body).toEqual({ favoritedByMe: true });

  // Ends at the first refusal, once the post is full. The bound of 20 keeps the loop finite if no
  // refusal comes.
  for (let left = 20; left > 0; left -= 1) {
    if ((await call('POST', `${path}/comments/generate`, {})).status !== 200) break;
    expect(await end()).toBe('IDLE');
  }
  // The 50 comments arrive as pages of 30 and 20. Fifty different bodies show that the pages do
  // not overlap and nothing is repeated.
  const firstPosts = await get(`${path}/comments?limit=30`);
  const rest = await get(`${path}/comments?limit=30&cursor=${firstPosts.nextCursor}`);
  const bodies = [...firstPosts.items, ...rest.items].map(({ body }) => body);
  expect(new Set(bodies).size).toBe(50);
  expect(rest).toMatchObject({ nextCursor: null, commentCount: 50, remainingCommentCapacity: 0 });

  // Hiding one comment lowers the count from 50 to 49 and frees one place. The generation that
  // fills it costs 1.
  const hidden = await call('PUT', `${path}/comments/${firstPosts.items[0].id}/hidden`, {});
  expect(hidden.body).toEqual({ commentCount: 49 });
  expect((await get(`${path}/comments`)).remainingCommentCapacity).toBe(1);
  const balance = await readBalance();
  await call('POST', `${path}/comments/generate`, {});
  expect(await end()).toBe('IDLE');
  expect(await readBalance()).toBe(balance - 1);
  await call('PUT', `${path}/hidden`, {});
  expect((await call('GET', path)).status).toBe(404);
  expect((await readPosts()).some(({ id }) => id === post?.id)).toBe(false);

  const stranger = await backend.signIn('ben@example.com');
  const [own] = (await user.call('POST', '/v1/bot/paginate', { limit: 1 })).body.bots;
  // To another user, the community must look as if it did not exist.
  expect((await stranger.call('GET', `/v1/ai-community/${own.id}/posts`)).status).toBe(404);
}, 20_000);
