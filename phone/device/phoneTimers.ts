import { clearTimeout, now, pause, setInterval, setTimeout } from './node';

/**
 * Max delay of the timers for which `settle` waits, in milliseconds. Such short timers probably
 * belong to the app's reaction to a press.
 */
const MAX_SHORT_TIMER_DELAY_MS = 300;
/**
 * `settle` waits for short timers, and then for the timers that these have started. Some timers
 * start new timers forever, so `settle` stops after this many times.
 */
const MAX_WAITS_FOR_SHORT_TIMERS = 8;

type TimerCallback = (...args: unknown[]) => void;

/**
 * Creates timer functions like those of the phone's JavaScript engine. `settle` waits until all
 * timers with a short delay have fired.
 */
export function createPhoneTimers() {
  const timers = new Map<number, ReturnType<typeof setTimeout>>();
  const shortTimers = new Set<number>();
  let last = 0;

  const begin = (work: TimerCallback, delay = 0, ...args: unknown[]): number => {
    const id = ++last;
    const run = () => {
      shortTimers.delete(id);
      work(...args);
    };
    timers.set(id, setTimeout(run, delay));
    if (delay <= MAX_SHORT_TIMER_DELAY_MS) shortTimers.add(id);
    return id;
  };
  const repeat = (work: TimerCallback, delay?: number, ...args: unknown[]): number => {
    timers.set(++last, setInterval(work, delay, ...args));
    return last;
  };
  const clear = (id: number): void => {
    clearTimeout(timers.get(id));
    timers.delete(id);
    shortTimers.delete(id);
  };

  return {
    globals: {
      setTimeout: begin,
      clearTimeout: clear,
      setInterval: repeat,
      clearInterval: clear,
      requestAnimationFrame: (work: (time: number) => void) => begin(() => work(now()), 16),
      cancelAnimationFrame: clear,
    },
    /**
     * Waits until all short timers have fired, and then for the short timers that have started in
     * the meantime. Stops after `MAX_WAITS_FOR_SHORT_TIMERS` such waits.
     */
    async settle(): Promise<void> {
      for (let step = 0; step < MAX_WAITS_FOR_SHORT_TIMERS && shortTimers.size > 0; step += 1) {
        const due = [...shortTimers];
        while (due.some((id) => shortTimers.has(id))) await pause(10);
      }
    },
  };
}
