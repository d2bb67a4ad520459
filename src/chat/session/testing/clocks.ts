import { AsyncLocalStorage } from 'node:async_hooks';

/** By how many milliseconds a device's clock is wrong. */
const errors = new AsyncLocalStorage<{ error: number }>();
const now = Date.now;

/** Lets each device read a clock of its own, also in what it does later. */
export function giveEachDeviceAClock(): void {
  Date.now = () => Math.round(now() + (errors.getStore()?.error ?? 0));
}

export const putClocksRight = (): void => {
  Date.now = now;
};

/** The functions of a device, which read its clock. */
export function withClock<Device extends object>(load: () => Device, clock: { error: number }) {
  const device = errors.run(clock, load);
  const functions = Object.entries(device).map(([name, value]: [string, unknown]) => [
    name,
    typeof value === 'function'
      ? (...parts: unknown[]): unknown => errors.run(clock, () => value(...parts) as unknown)
      : value,
  ]);
  return Object.fromEntries(functions) as Device;
}
