import { getChatGeneration } from './chatGeneration';
import { getSessionGeneration } from './sessionGeneration';

/**
 * Nobody waits for the result any more: its session or chat has ended, or it was called off. The
 * user needs no words.
 */
export class OutlivedError extends Error {
  constructor(message = 'The session or the chat has ended') {
    super(message);
  }
}

export interface SessionWork {
  /** Waits, and rejects when the session has ended or the chat was cleared meanwhile. */
  during: <T>(work: Promise<T> | T) => Promise<T>;
  isOutlived: () => boolean;
}

/**
 * Work that may outlive its screen. It belongs to the session in which it starts and, with a chat,
 * to that chat as it is then.
 */
export function startSessionWork(chatId?: string): SessionWork {
  const getChat = () => (chatId === undefined ? 0 : getChatGeneration(chatId));
  const session = getSessionGeneration();
  const chat = getChat();
  const isOutlived = () => session !== getSessionGeneration() || chat !== getChat();
  return {
    isOutlived,
    async during(work) {
      const result = await work;
      if (isOutlived()) throw new OutlivedError();
      return result;
    },
  };
}
