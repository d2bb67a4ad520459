import type { AxiosResponse } from 'axios';
import type * as ServerTime from './serverTime';

const MINUTE = 60_000;
const YEAR = 365 * 24 * 60 * MINUTE;

let serverTime: number;
/** How many milliseconds the device's clock is ahead of the server's. */
let clockError: number;

function start(): typeof ServerTime {
  let module!: typeof ServerTime;
  jest.isolateModules(() => {
    module = require('./serverTime') as typeof ServerTime;
  });
  return module;
}

beforeEach(() => {
  localStorage.clear();
  serverTime = Date.UTC(2026, 5, 1, 12);
  clockError = 0;
  jest.spyOn(Date, 'now').mockImplementation(() => serverTime + clockError);
});
afterEach(() => jest.restoreAllMocks());

/** Simulates a request. `there` and `back` are the durations of the request and the response. */
function receiveResponse(
  { updateServerClockOffset: updateServerTime }: typeof ServerTime,
  there: number,
  back: number,
  isExact = true,
) {
  const sentAt = Date.now();
  serverTime += there;
  const headers = {
    date: new Date(serverTime).toUTCString(),
    ...(isExact && { 'x-server-time': String(serverTime) }),
  };
  serverTime += back;
  updateServerTime({ headers, config: { sentAt } } as unknown as AxiosResponse);
}

/** Returns how wrong the device's estimate of the server's time is. */
const getEstimateError = ({ getServerTime }: typeof ServerTime) =>
  Math.abs(getServerTime() - serverTime);

test('slow responses do not change the time of a correct clock', () => {
  const device = start();
  receiveResponse(device, 900, 10);
  receiveResponse(device, 5, 2000);
  receiveResponse(device, 40, 40, false);
  expect(device.getServerTime()).toBe(serverTime);
});

test.each([10 * MINUTE, -MINUTE])('a clock that is wrong by %s ms is corrected', (wrong) => {
  clockError = wrong;
  const device = start();
  receiveResponse(device, 1500, 300);
  expect(getEstimateError(device)).toBeLessThanOrEqual(1800);
  receiveResponse(device, 4, 4);
  receiveResponse(device, 2500, 1);
  expect(getEstimateError(device)).toBeLessThanOrEqual(9);

  // Simulate that the user changes the device's clock while the app runs.
  clockError = -wrong;
  receiveResponse(device, 30, 30);
  expect(getEstimateError(device)).toBeLessThanOrEqual(61);
});

test('the time is also exact if the server returns only seconds', () => {
  clockError = 10 * MINUTE;
  const device = start();
  for (let i = 0; i < 20; i += 1) {
    receiveResponse(device, 10, 10, false);
    serverTime += 370;
  }
  expect(getEstimateError(device)).toBeLessThan(150);
});

test.each([
  ['uses a stored offset of minutes', 10 * MINUTE, 0],
  ['ignores a stored offset of a year', YEAR, YEAR],
])('a start while offline %s', (_, offset, expectedError) => {
  clockError = offset;
  receiveResponse(start(), 0, 0);
  expect(Math.round(getEstimateError(start()) / MINUTE) * MINUTE).toBe(expectedError);
});
