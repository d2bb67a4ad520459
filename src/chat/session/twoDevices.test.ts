/** @jest-environment node */
import { startTestBackend, type TestBackend } from '../../../backend/testing/testBackend';
import { giveEachDeviceAClock, putClocksRight, withClock } from './testing/clocks';
import type * as deviceModule from './testing/device';
import { Line } from './testing/Line';
import { createRandom, play, type Player } from './testing/play';

jest.mock('@/platform/storage', () => jest.requireActual('./testing/platform'));
jest.mock('@/platform/network/connection', () => jest.requireActual('./testing/platform'));
jest.mock('expo-router', () => ({ usePathname: () => '/' }));
jest.mock('@/platform/ids', () => ({ createId: jest.requireActual('node:crypto').randomUUID }));
jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));
jest.mock('@/platform/tab-lock', () => jest.requireActual('@/platform/tab-lock/index.native'));
jest.mock('@/core/i18n/applyPageLanguage', () => ({ applyPageLanguage: () => undefined }));
jest.mock('@/platform/pieces', () => ({ loadPiece: (read: () => unknown) => read() }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
  setSentryUser: jest.fn(),
}));

/* Two devices of one account do random things, each over a bad line and by a clock of its own. */

/**
 * One seed can be played again, or many in a row: TWO_DEVICES=17 or TWO_DEVICES=1-500. The devices
 * do the same each time, but not at the very same moments.
 */
const [FIRST = 1, LAST = FIRST] = (process.env.TWO_DEVICES ?? '1-24').split('-').map(Number);
const STEPS = Number(process.env.TWO_DEVICES_STEPS ?? 25);
const DAY = 24 * 60 * 60 * 1000;

let backend: TestBackend;
const devices: (typeof deviceModule)[] = [];
const clocks = [{ error: 0 }, { error: 0 }];

beforeAll(async () => {
  backend = await startTestBackend();
  giveEachDeviceAClock();
  for (const clock of clocks) {
    // Each device believes that it has the page for itself, and some packages keep watch over that.
    const watches = { __fbBatchedBridgeConfig: undefined, __JOTAI_DEFAULT_STORE__: undefined };
    Object.assign(globalThis, watches);
    jest.isolateModules(() => {
      const load = () => jest.requireActual<typeof deviceModule>('./testing/device');
      devices.push(withClock(load, clock));
    });
  }
}, 60_000);
afterAll(async () => {
  putClocksRight();
  await backend.stop();
});

async function playSeed(seed: number): Promise<string[]> {
  const random = createRandom(seed);
  const email = `seed-${seed}@example.com`;
  const players: Player[] = [];
  // Up to a day apart, and sometimes right.
  for (const clock of clocks) clock.error = random() < 0.3 ? 0 : (random() - 0.5) * DAY;
  for (const [i, device] of devices.entries()) {
    const line = new Line(backend.url, createRandom(seed * 10 + i));
    players.push({ name: i ? 'tablet' : 'phone', device, line });
    await device.signIn(await line.open(), email, () => backend.codes.get(email)!);
  }
  const { faults, story } = await play(players as [Player, Player], random, STEPS);
  for (const { device, line } of players) {
    device.signOut();
    await line.rest();
    line.close();
  }
  return faults.length ? [`Seed ${seed}:`, ...story, '--', ...faults] : [];
}

it(`loses, doubles and revives nothing, seeds ${FIRST} to ${LAST}`, async () => {
  const failed: string[] = [];
  for (let seed = FIRST; seed <= LAST; seed += 1) failed.push(...(await playSeed(seed)));
  expect(failed.join('\n')).toBe('');
}, 3_600_000);
