import type { LocalMessage } from '@/model';

/** The order of the store, by which pages follow one another. */
export const byPlace = (a: LocalMessage, b: LocalMessage): number =>
  a.createdAt - b.createdAt || (a.id < b.id ? -1 : 1);

/** The messages in the order of the store: the same list when they are already. */
export const inOrder = (messages: LocalMessage[]): LocalMessage[] =>
  messages.some((message, i) => i > 0 && byPlace(messages[i - 1]!, message) > 0)
    ? [...messages].sort(byPlace)
    : messages;
