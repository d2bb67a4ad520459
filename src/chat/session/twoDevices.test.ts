/** @jest-environment node */
import { startTestBackend, type TestBackend } from '../../../backend/testing/testBackend';
import {
  loadDeviceWithSimulatedClock,
  restoreRealClock,
  simulateDeviceClocks,
} from './testing/clocks';
import type * as deviceModule from './testing/device';
import { SimulatedConnection } from './testing/SimulatedConnection';
import { createSeededRandomGenerator, play, type SimulatedUser } from './testing/simulateChats';

jest.mock('@/platform/storage', () => jest.requireActual('./testing/platform'));
jest.mock('@/platform/network/connection', () => jest.requireActual('./testing/platform'));
jest.mock('expo-router', () => ({ usePathname: () => '/' }));
jest.mock('@/platform/ids', () => ({ createId: jest.requireActual('node:crypto').randomUUID }));
jest.mock('@/platform/toast', () => ({ toast: { error: jest.fn() } }));
jest.mock('@/platform/tab-lock', () => jest.requireActual('@/platform/tab-lock/index.native'));
jest.mock('@/core/i18n/setWebPageLanguage', () => ({ setWebPageLanguage: () => undefined }));
jest.mock('@/platform/lazy-import', () => ({
  importCodeChunkWithRetry: (read: () => unknown) => read(),
}));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
  setSentryUser: jest.fn(),
}));

/*
 * Performs random actions on two devices of one account. Each device has a bad connection and its
 * own clock.
 */

/**
 * To repeat a failed test, set the environment variable TWO_DEVICES to its seed, such as 17, or to
 * a range of seeds, such as 1-500. A seed always leads to the same user actions, but not to the
 * same timing.
 */
const [FIRST = 1, LAST = FIRST] = (process.env.TWO_DEVICES ?? '1-24').split('-').map(Number);
const STEPS = Number(process.env.TWO_DEVICES_STEPS ?? 25);
const DAY = 24 * 60 * 60 * 1000;

let backend: TestBackend;
const devices: (typeof deviceModule)[] = [];
const clocks = [{ error: 0 }, { error: 0 }];

beforeAll(async () => {
  backend = await startTestBackend();
  simulateDeviceClocks();
  for (const clock of clocks) {
    // Each device loads its own copies of two packages. The packages throw an error if these global
    // variables are already set, so reset them.
    const watches = { __fbBatchedBridgeConfig: undefined, __JOTAI_DEFAULT_STORE__: undefined };
    Object.assign(globalThis, watches);
    jest.isolateModules(() => {
      const load = () => jest.requireActual<typeof deviceModule>('./testing/device');
      devices.push(loadDeviceWithSimulatedClock(load, clock));
    });
  }
}, 60_000);
afterAll(async () => {
  restoreRealClock();
  await backend.stop();
});

async function playSeed(seed: number): Promise<string[]> {
  const random = createSeededRandomGenerator(seed);
  const email = `seed-${seed}@example.com`;
  const players: SimulatedUser[] = [];
  // Set most clocks wrong by up to 12 hours, to test that the app does not rely on the device's
  // clock.
  for (const clock of clocks) clock.error = random() < 0.3 ? 0 : (random() - 0.5) * DAY;
  for (const [i, device] of devices.entries()) {
    const line = new SimulatedConnection(backend.url, createSeededRandomGenerator(seed * 10 + i));
    players.push({ name: i ? 'tablet' : 'phone', device, connection: line });
    await device.signIn(await line.open(), email, () => backend.codes.get(email)!);
  }
  const { faults, story } = await play(players as [SimulatedUser, SimulatedUser], random, STEPS);
  for (const { device, connection } of players) {
    device.signOut();
    await connection.waitUntilIdle();
    connection.close();
  }
  return faults.length ? [`Seed ${seed}:`, ...story, '--', ...faults] : [];
}

it(`two devices end up with the same messages, seeds ${FIRST} to ${LAST}`, async () => {
  const failed: string[] = [];
  for (let seed = FIRST; seed <= LAST; seed += 1) failed.push(...(await playSeed(seed)));
  expect(failed.join('\n')).toBe('');
}, 3_600_000);
