/**
 * The parts of Node that the simulation needs. Read them early, because the simulation removes
 * Node's globals before the app starts.
 */
export const {
  setTimeout,
  clearTimeout,
  setInterval,
  clearInterval,
  setImmediate,
  performance,
  process,
  queueMicrotask,
} = globalThis;

const processStartTime = performance.now();
export const now = (): number => performance.now() - processStartTime;

export const pause = (time: number) => new Promise<void>((done) => setTimeout(done, time));
