import type { LocalMessage } from '@/model';

/** Compares messages by their order in the database: by time, then by id. */
export const compareMessagesByTime = (a: LocalMessage, b: LocalMessage): number =>
  a.createdAt - b.createdAt || (a.id < b.id ? -1 : 1);

/** Returns the messages sorted by time. If they are already sorted, returns the same array. */
export const sortMessagesByTime = (messages: LocalMessage[]): LocalMessage[] =>
  messages.some((message, i) => i > 0 && compareMessagesByTime(messages[i - 1]!, message) > 0)
    ? [...messages].sort(compareMessagesByTime)
    : messages;
