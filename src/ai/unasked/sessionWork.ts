import { getChatGeneration, getSessionGeneration } from '@/core/events';

export interface SessionWork {
  /** Waits, and rejects when the session has ended or the chat was cleared meanwhile. */
  during: <T>(work: Promise<T> | T) => Promise<T>;
  isOutlived: () => boolean;
}

/** Work that belongs to the session in which it starts, and to the chat as it is then. */
export function startSessionWork(chatId: string): SessionWork {
  const session = getSessionGeneration();
  const chat = getChatGeneration(chatId);
  const isOutlived = () => session !== getSessionGeneration() || chat !== getChatGeneration(chatId);
  return {
    isOutlived,
    async during(work) {
      const result = await work;
      if (isOutlived()) throw new Error('The session or the chat has ended');
      return result;
    },
  };
}
