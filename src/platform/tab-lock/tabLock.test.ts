import { createTabLock } from '.';

/** A simple version of the browser's locks. A lock has one holder, and can be stolen. */
class FakeLocks {
  private free = Promise.resolve();
  private evict: ((error: Error) => void) | null = null;

  async request(
    name: string,
    options: LockOptions,
    hold: (lock: Lock | null) => Promise<void>,
  ): Promise<void> {
    if (options.ifAvailable && this.evict) return hold(null);
    if (options.steal) this.evict?.(new Error('AbortError'));
    else {
      const timeout = new Promise((_, reject) =>
        options.signal?.addEventListener('abort', () => reject(new Error('TimeoutError'))),
      );
      await Promise.race([this.free, timeout]);
    }
    const stolen = new Promise<never>((_, reject) => {
      this.evict = reject;
    });
    const held = Promise.race([hold({ name, mode: 'exclusive' }), stolen]);
    this.free = held.catch(() => new Promise(() => undefined));
    return held;
  }
}

beforeEach(() => {
  Object.defineProperty(navigator, 'locks', { value: new FakeLocks(), configurable: true });
});

it('notifies its tab when another one takes over, and does not return to it by "acquire"', async () => {
  const [first, second] = [createTabLock('chats'), createTabLock('chats')];
  const onChange = jest.fn();
  expect(await Promise.all([first.acquire(), first.acquire()])).toEqual([true, true]);
  first.subscribe(onChange);
  expect(await second.acquire()).toBe(false);

  await second.takeOver();
  expect(await second.acquire()).toBe(true);
  expect(onChange).toHaveBeenCalledTimes(1);
  expect(first.isHeld()).toBe(false);
  expect(await first.acquire()).toBe(false);

  await first.takeOver();
  expect(await first.acquire()).toBe(true);
});

it('stays with a tab that gets the lock and takes it over at the same time', async () => {
  const [line, steal] = [jest.fn(), jest.fn()];
  let evict = (_: Error): void => undefined;
  const request = (_: string, options: LockOptions, hold: jest.Mock) => {
    (options.steal ? steal : line).mockImplementation(() => void hold({ name: 'chats' }));
    return new Promise((_resolve, reject) => {
      if (!options.steal) evict = reject;
    });
  };
  Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
  const [lock, onChange] = [createTabLock('chats'), jest.fn()];
  lock.subscribe(() => onChange(lock.isHeld()));
  const waiting = Promise.all([lock.acquire(), lock.takeOver()]);
  line();
  evict(new Error('AbortError'));
  await new Promise(process.nextTick);
  steal();
  await waiting;
  expect(lock.isHeld()).toBe(true);
  expect(onChange).not.toHaveBeenCalledWith(false);
});

it('stays with a tab that takes it over while waiting for it', async () => {
  jest.useFakeTimers();
  const [first, second] = [createTabLock('chats'), createTabLock('chats')];
  await first.acquire();
  const waiting = second.acquire();
  await second.takeOver();
  await jest.advanceTimersByTimeAsync(20_000);
  expect([await waiting, second.isHeld(), first.isHeld()]).toEqual([true, true, false]);
  jest.useRealTimers();
});

it('is granted to the only tab, even if a slow start exceeds the timeout', async () => {
  const locks = new FakeLocks();
  const request: FakeLocks['request'] = (name, options, hold) =>
    options.signal
      ? new Promise((_, reject) => options.signal?.addEventListener('abort', reject))
      : locks.request(name, options, hold);
  Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
  expect(await createTabLock('chats').acquire()).toBe(true);
});

it('has a longer timeout if the tab had the lock before a reload', async () => {
  jest.useFakeTimers();
  const left = createTabLock('chats');
  await left.acquire();
  dispatchEvent(new Event('pagehide'));

  const results: boolean[] = [];
  const [reloaded, other] = [createTabLock('chats'), createTabLock('chats')];
  for (const lock of [reloaded, other]) void lock.acquire().then((has) => results.push(has));
  await jest.advanceTimersByTimeAsync(10_000);
  expect(results).toEqual([false]);
  await jest.advanceTimersByTimeAsync(5_000);
  expect(results).toEqual([false, false]);
  jest.useRealTimers();
});
