import fs from 'node:fs';
import path from 'node:path';
import { type RunningBackend, startBackend } from '../backend';
import type { SimulatedFault } from '../backend/faults/faults';
import {
  buildWebIfChanged,
  buildWebApp,
  webAppBuildDir,
  webSourcePaths,
} from '../scripts/buildWeb';
import { PROJECT_ROOT } from '../scripts/runCommand';
import type { Account } from './app/seed';

const referencePagesDir = path.join(PROJECT_ROOT, '.cache', 'reference-pages');

const createFixedResponse = (path: string, body: object) => ({ path, times: 0, status: 200, body });

const FIXED_RESPONSES: SimulatedFault[] = [
  // Never finish a reply and offer no red packets (gifts of money), so that nothing disturbs the
  // measurements.
  createFixedResponse('/v1/campaign/redPacket/configs', { items: [] }),
  createFixedResponse('/v1/ai/chat/completions/async', { id: 'reply' }),
  createFixedResponse('/v1/ai/chat/completions/details', { status: 'pending' }),
  // Let every request for the list of roles fail (`times: 0` means "always"). If the list arrived,
  // the app would delete the benchmarks' chats, which exist only on the device.
  { path: '/v1/bot/paginate', times: 0, delay: 15_000, status: 503 },
  createFixedResponse('/v1/chat/sync/messages/batch-import', { results: [] }),
  createFixedResponse('/v1/chat/messages/query/messages/actions', { messages: [], hasMore: false }),
  createFixedResponse('/v1/chat/conversations/query/details', {
    chatBubbleSource: 'STORE_ITEM',
    chatBubbleItemId: 'item-chat_bubble_caramel_bear',
  }),
];

/**
 * Serves the app and, under the name "reference.html", the minimal pages with which the benchmarks
 * compare the app. All pages have the same origin, so they share the message database.
 */
export async function serveBenchmarkPages(
  dataDir: string,
): Promise<RunningBackend & { account: Account }> {
  await buildWebApp();
  await buildWebIfChanged({
    name: 'the reference pages',
    dir: referencePagesDir,
    sourcePaths: [...webSourcePaths, 'bench/app'],
    settings: { EXPO_OVERRIDE_METRO_CONFIG: 'bench/app/metro.config.js' },
  });
  const served = path.join(dataDir, 'web');
  fs.cpSync(referencePagesDir, served, { recursive: true });
  fs.renameSync(path.join(served, 'index.html'), path.join(served, 'reference.html'));
  fs.cpSync(webAppBuildDir, served, { recursive: true });

  let code = '';
  const backend = await startBackend({
    port: 0,
    dataDir,
    webDir: served,
    quiet: true,
    faults: FIXED_RESPONSES,
    printCode: (_, sent) => {
      code = sent;
    },
  });
  return { ...backend, account: await signIn(backend.url, () => code) };
}

async function signIn(url: string, readCode: () => string): Promise<Account> {
  const post = (step: string, body: object) =>
    fetch(`${url}/v1/auth/loginOrSignup/email/${step}`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
  const email = 'anna@example.com';
  await post('get', { email });
  const reply = await post('verify', { email, code: readCode() });
  if (!reply.ok) throw new Error(`The sign-in failed with status ${reply.status}`);
  const { profile } = (await reply.json()) as { profile: { uid: string } };
  return {
    userId: profile.uid,
    accessToken: reply.headers.get('x-zarp-access-token') ?? '',
    refreshToken: reply.headers.get('x-zarp-refresh-token') ?? '',
  };
}
