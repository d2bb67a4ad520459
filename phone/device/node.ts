/** What the stand-ins need of Node. A phone has none of it, so these globals go before the app starts. */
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

const begin = performance.now();
export const now = (): number => performance.now() - begin;

export const pause = (time: number) => new Promise<void>((done) => setTimeout(done, time));
