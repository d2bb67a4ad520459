import {
  abortChat,
  AbortedError,
  abortSession,
  createChildController,
  createPerSession,
  getChatSignal,
  getSessionSignal,
  rejectIfAborted,
} from '.';

test('a session ends its chats, and a chat only itself', () => {
  const session = getSessionSignal();
  const [cleared, other] = [getChatSignal('a'), getChatSignal('b')];
  abortChat('a');
  expect([cleared, other, session].map(({ aborted }) => aborted)).toEqual([true, false, false]);
  expect(getChatSignal('a').aborted).toBe(false);

  abortSession();
  expect([other, session].map(({ aborted }) => aborted)).toEqual([true, true]);
  expect([getChatSignal('b'), getSessionSignal()].map(({ aborted }) => aborted)).toEqual([
    false,
    false,
  ]);
});

test('listeners of an ended session find the next one', () => {
  const found: AbortSignal[] = [];
  getSessionSignal().addEventListener('abort', () => found.push(getSessionSignal()));
  abortSession();
  expect(found).toEqual([getSessionSignal()]);
  expect(found[0]?.aborted).toBe(false);
});

test('a wait ends before it is rejected, and keeps its own failure', async () => {
  const controller = new AbortController();
  const { signal } = controller;
  expect(await rejectIfAborted(signal, Promise.resolve('done'))).toBe('done');
  let hasEnded = false;
  const work = new Promise<void>((resolve) => setTimeout(resolve, 5)).then(() => {
    hasEnded = true;
  });
  const waiting = rejectIfAborted(signal, work);
  controller.abort();
  await expect(waiting).rejects.toThrow(AbortedError);
  expect(hasEnded).toBe(true);
  await expect(rejectIfAborted(signal, Promise.reject(new Error('no')))).rejects.toThrow('no');
});

test('a child ends with its parent, and leaves the parent nothing when it ends first', () => {
  const parent = new AbortController();
  const removeListener = jest.spyOn(parent.signal, 'removeEventListener');
  const [first, second] = [1, 2].map(() => createChildController(parent.signal));
  first!.abort();
  expect(removeListener).toHaveBeenCalledTimes(1);
  expect([parent.signal.aborted, second!.signal.aborted]).toEqual([false, false]);
  parent.abort();
  expect(second!.signal.aborted).toBe(true);
  expect(createChildController(parent.signal).signal.aborted).toBe(true);
});

test('a value per session is created anew for the next session', () => {
  const getList = createPerSession((): string[] => []);
  getList().push('a');
  expect(getList()).toEqual(['a']);
  abortSession();
  expect(getList()).toEqual([]);
});
