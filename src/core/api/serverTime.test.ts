import type { AxiosResponse } from 'axios';
import type * as ServerTime from './serverTime';

const MINUTE = 60_000;
const YEAR = 365 * 24 * 60 * MINUTE;

/** The right time, and how far this device is from it. */
let time: number;
let error: number;

function start(): typeof ServerTime {
  let module!: typeof ServerTime;
  jest.isolateModules(() => {
    module = require('./serverTime') as typeof ServerTime;
  });
  return module;
}

beforeEach(() => {
  localStorage.clear();
  time = Date.UTC(2026, 5, 1, 12);
  error = 0;
  jest.spyOn(Date, 'now').mockImplementation(() => time + error);
});
afterEach(() => jest.restoreAllMocks());

/** An answer that took so many milliseconds there and back. */
function ask({ learnServerTime }: typeof ServerTime, there: number, back: number, isExact = true) {
  const sentAt = Date.now();
  time += there;
  const headers = {
    date: new Date(time).toUTCString(),
    ...(isExact && { 'x-server-time': String(time) }),
  };
  time += back;
  learnServerTime({ headers, config: { sentAt } } as unknown as AxiosResponse);
}

/** By how much the device's idea of the server's time is wrong. */
const mistakeOf = ({ getServerTime }: typeof ServerTime) => Math.abs(getServerTime() - time);

test('a right clock stays as it is, however slow the answers are', () => {
  const device = start();
  ask(device, 900, 10);
  ask(device, 5, 2000);
  ask(device, 40, 40, false);
  expect(device.getServerTime()).toBe(time);
});

test.each([10 * MINUTE, -MINUTE])('a clock that is wrong by %s ms counts as right', (wrong) => {
  error = wrong;
  const device = start();
  ask(device, 1500, 300);
  expect(mistakeOf(device)).toBeLessThanOrEqual(1800);
  ask(device, 4, 4);
  ask(device, 2500, 1);
  expect(mistakeOf(device)).toBeLessThanOrEqual(9);

  // The user sets the clock while the app runs.
  error = -wrong;
  ask(device, 30, 30);
  expect(mistakeOf(device)).toBeLessThanOrEqual(61);
});

test('a server that tells no more than seconds is understood too', () => {
  error = 10 * MINUTE;
  const device = start();
  for (let i = 0; i < 20; i += 1) {
    ask(device, 10, 10, false);
    time += 370;
  }
  expect(mistakeOf(device)).toBeLessThan(150);
});

test.each([
  ['goes on with a difference of minutes', 10 * MINUTE, 0],
  ['forgets one of a year, which somebody will have put right', YEAR, YEAR],
])('a start without a network %s', (_, wrong, mistake) => {
  error = wrong;
  ask(start(), 0, 0);
  expect(Math.round(mistakeOf(start()) / MINUTE) * MINUTE).toBe(mistake);
});
