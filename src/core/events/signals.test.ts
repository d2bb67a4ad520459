import {
  abortAllRunningTasksOfChat,
  abortAllRunningTasksOfSession,
  AbortedError,
  createChildAbortController,
  getChatSignal,
  getSessionSignal,
  memoizeUntilSignOut,
  rejectIfAborted,
} from '.';

test('ending a session aborts its chats, and clearing a chat aborts only that chat', () => {
  const session = getSessionSignal();
  const [clearedChat, otherChat] = [getChatSignal('a'), getChatSignal('b')];
  abortAllRunningTasksOfChat('a');
  expect([clearedChat, otherChat, session].map(({ aborted }) => aborted)).toEqual([
    true,
    false,
    false,
  ]);
  expect(getChatSignal('a').aborted).toBe(false);

  abortAllRunningTasksOfSession();
  expect([otherChat, session].map(({ aborted }) => aborted)).toEqual([true, true]);
  expect([getChatSignal('b'), getSessionSignal()].map(({ aborted }) => aborted)).toEqual([
    false,
    false,
  ]);
});

test('listeners for the end of a session already get the signal of the next one', () => {
  const signals: AbortSignal[] = [];
  getSessionSignal().addEventListener('abort', () => signals.push(getSessionSignal()));
  abortAllRunningTasksOfSession();
  expect(signals).toEqual([getSessionSignal()]);
  expect(signals[0]?.aborted).toBe(false);
});

test('rejects only after the work has ended, and passes on errors of the work', async () => {
  const controller = new AbortController();
  const { signal } = controller;
  expect(await rejectIfAborted(signal, Promise.resolve('done'))).toBe('done');
  let hasEnded = false;
  const work = new Promise<void>((resolve) => setTimeout(resolve, 5)).then(() => {
    hasEnded = true;
  });
  const result = rejectIfAborted(signal, work);
  controller.abort();
  await expect(result).rejects.toThrow(AbortedError);
  expect(hasEnded).toBe(true);
  await expect(rejectIfAborted(signal, Promise.reject(new Error('no')))).rejects.toThrow('no');
});

test('a child is aborted with its parent, and removes its listener if it is aborted first', () => {
  const parent = new AbortController();
  const removeListener = jest.spyOn(parent.signal, 'removeEventListener');
  const [first, second] = [1, 2].map(() => createChildAbortController(parent.signal));
  first!.abort();
  expect(removeListener).toHaveBeenCalledTimes(1);
  expect([parent.signal.aborted, second!.signal.aborted]).toEqual([false, false]);
  parent.abort();
  expect(second!.signal.aborted).toBe(true);
  expect(createChildAbortController(parent.signal).signal.aborted).toBe(true);
});

test('creates a new value for each session', () => {
  const getList = memoizeUntilSignOut((): string[] => []);
  getList().push('a');
  expect(getList()).toEqual(['a']);
  abortAllRunningTasksOfSession();
  expect(getList()).toEqual([]);
});
