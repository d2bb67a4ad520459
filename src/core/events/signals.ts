/**
 * Thrown when work is cancelled because its session, chat or call has ended. Do not show this error
 * to users.
 */
export class AbortedError extends Error {
  constructor(message = 'The work was cancelled') {
    super(message);
  }
}

let sessionAbortController = new AbortController();
const chatAbortControllers = new Map<string, AbortController>();

/**
 * Returns a signal that is aborted when the current session ends. Each session has its own signal.
 */
export const getSessionSignal = (): AbortSignal => sessionAbortController.signal;

/**
 * Returns a signal that is aborted when the chat is cleared or deleted, or when the session ends.
 */
export function getChatSignal(chatId: string): AbortSignal {
  const controller = chatAbortControllers.get(chatId) ?? new AbortController();
  chatAbortControllers.set(chatId, controller);
  return controller.signal;
}

/**
 * Cancels everything that depends on the signals of the session and its chats. Call this before the
 * session's data is removed.
 */
export function abortAllRunningTasksOfSession(): void {
  const ended = [...chatAbortControllers.values(), sessionAbortController];
  chatAbortControllers.clear();
  // Create the next session's controller before aborting, because listeners may start new work
  // immediately.
  sessionAbortController = new AbortController();
  ended.forEach((controller) => controller.abort());
}

/**
 * Cancels everything that depends on the signal of a chat. Call this before the chat's messages are
 * removed.
 */
export function abortAllRunningTasksOfChat(chatId: string): void {
  const ended = chatAbortControllers.get(chatId);
  chatAbortControllers.delete(chatId);
  ended?.abort();
}

/**
 * Throws if the signal is aborted. Use this function instead of `AbortSignal.throwIfAborted`, which
 * React Native lacks.
 */
export function throwIfAborted(signal: AbortSignal): void {
  if (signal.aborted) throw new AbortedError();
}

/**
 * Waits for `work`, then rejects with AbortedError if the signal is aborted. Does not stop `work`.
 *
 * If `work` fails, rejects with its error even after an abort, because callers may need the reason.
 */
export async function rejectIfAborted<T>(signal: AbortSignal, work: Promise<T> | T): Promise<T> {
  const result = await work;
  throwIfAborted(signal);
  return result;
}

/**
 * Returns a controller for a part of longer work, such as a call within a session. Aborting the
 * parent also aborts the controller. Abort the controller when the part ends, or the parent keeps
 * it in memory.
 */
export function createChildAbortController(parent: AbortSignal): AbortController {
  const child = new AbortController();
  if (parent.aborted) {
    child.abort();
    return child;
  }
  const abort = () => child.abort();
  parent.addEventListener('abort', abort);
  child.signal.addEventListener('abort', () => parent.removeEventListener('abort', abort));
  return child;
}

/**
 * Returns a function that caches the result of `create` until the session ends, for example at a
 * sign-out.
 */
export function memoizeUntilSignOut<T>(create: () => T): () => T {
  let owner: AbortSignal | undefined;
  let value: T;
  return () => {
    const session = getSessionSignal();
    if (owner !== session) {
      // Set `owner` last. If `create` throws, the next call must try again.
      value = create();
      owner = session;
    }
    return value;
  };
}
