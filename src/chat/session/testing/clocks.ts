import { AsyncLocalStorage } from 'node:async_hooks';

/**
 * The clock error of a simulated device, in milliseconds. A test runs several devices in one
 * process, and `AsyncLocalStorage` returns the value of the device whose code is running, even
 * after an `await`.
 */
const deviceClockStorage = new AsyncLocalStorage<{ error: number }>();
const now = Date.now;

/**
 * Replaces the clock, so that the code of each device sees its own time, even in asynchronous work.
 */
export function simulateDeviceClocks(): void {
  Date.now = () => Math.round(now() + (deviceClockStorage.getStore()?.error ?? 0));
}

export const restoreRealClock = (): void => {
  Date.now = now;
};

/**
 * Returns a simulated device whose clock may be wrong. `loadDevice` returns the functions of the
 * device. While one of these functions runs, `Date.now` returns the time of the device's clock.
 */
export function loadDeviceWithSimulatedClock<Device extends object>(
  loadDevice: () => Device,
  clock: { error: number },
) {
  const device = deviceClockStorage.run(clock, loadDevice);
  const functions = Object.entries(device).map(([name, value]: [string, unknown]) => [
    name,
    typeof value === 'function'
      ? (...parts: unknown[]): unknown =>
          deviceClockStorage.run(clock, () => value(...parts) as unknown)
      : value,
  ]);
  return Object.fromEntries(functions) as Device;
}
