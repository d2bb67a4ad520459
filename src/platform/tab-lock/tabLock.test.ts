import { createLockBetweenBrowserTabs } from '.';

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
  const [first, second] = [
    createLockBetweenBrowserTabs('chats'),
    createLockBetweenBrowserTabs('chats'),
  ];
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

it('stays with a tab that requests it and takes it over at the same time', async () => {
  const lock = createLockBetweenBrowserTabs('chats');
  const states: boolean[] = [];
  lock.subscribe(() => states.push(lock.isHeld()));
  const [isAcquired] = await Promise.all([lock.acquire(), lock.takeOver()]);
  await new Promise((resolve) => setTimeout(resolve));
  expect([isAcquired, states]).toEqual([true, [true]]);
});

it('stays with a tab that takes it over while waiting for it', async () => {
  jest.useFakeTimers();
  const [first, second] = [
    createLockBetweenBrowserTabs('chats'),
    createLockBetweenBrowserTabs('chats'),
  ];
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
  expect(await createLockBetweenBrowserTabs('chats').acquire()).toBe(true);
});

it('is granted to the only tab if the page is busy longer than the timeout', async () => {
  // The browser grants the lock while the loop below blocks the page, but notifies the page only
  // after the loop. The timeout must not abort the request before this notification.
  const notices: (() => void)[] = [];
  const request = (_: string, { signal }: LockOptions, hold: (lock: Lock | null) => unknown) =>
    new Promise((_resolve, reject) => {
      if (!signal) hold(null);
      signal?.addEventListener('abort', reject);
      notices.push(() => !signal?.aborted && hold({ name: 'chats', mode: 'exclusive' }));
    });
  Object.defineProperty(navigator, 'locks', { value: { request }, configurable: true });
  const now = performance.now();
  const acquiring = createLockBetweenBrowserTabs('chats').acquire();
  while (performance.now() < now + 1100);
  setTimeout(() => notices.forEach((notice) => notice()));
  expect(await acquiring).toBe(true);
});

it.each([1, 2])('has a longer timeout if the holder was reloaded %i times', async (reloads) => {
  jest.useFakeTimers();
  let hidePage = (): void => undefined;
  jest.spyOn(globalThis, 'addEventListener').mockImplementation((_type, listener) => {
    hidePage = listener as () => void;
  });
  for (let page = 0; page < reloads; page += 1) {
    // Reload each page: the first one while it holds the lock, the second one while it waits for
    // the lock.
    void createLockBetweenBrowserTabs('chats').acquire();
    await jest.advanceTimersByTimeAsync(10);
    hidePage();
  }

  const results: boolean[] = [];
  const [reloaded, other] = [
    createLockBetweenBrowserTabs('chats'),
    createLockBetweenBrowserTabs('chats'),
  ];
  for (const lock of [reloaded, other]) void lock.acquire().then((has) => results.push(has));
  await jest.advanceTimersByTimeAsync(10_000);
  expect(results).toEqual([false]);
  await jest.advanceTimersByTimeAsync(5_000);
  expect(results).toEqual([false, false]);
  // Only the first attempt after a reload has the longer timeout. The next one takes a second.
  void reloaded.acquire().then((has) => results.push(has));
  await jest.advanceTimersByTimeAsync(1100);
  expect(results).toHaveLength(3);
  jest.restoreAllMocks();
  jest.useRealTimers();
});
