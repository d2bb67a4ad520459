import {
  parseMessageContent,
  type LocalMessage,
  type MessageSenderType,
  type TransferMessageContent,
} from '@/model';
import { isMediaStillBeingProcessed } from './interruptedUploads';

/** Removes duplicates from a list of messages. Keeps the last version of each message. */
export const removeDuplicateMessages = (messages: readonly LocalMessage[]): LocalMessage[] => [
  ...new Map(messages.map((message) => [message.id, message])).values(),
];

/**
 * Whether the messages contain an image or a recording that is still being recognised. The role
 * cannot know the content until the recognition has ended.
 */
export const hasPendingRecognition = (messages: readonly LocalMessage[]): boolean =>
  messages.some(isMediaStillBeingProcessed);

/**
 * Returns the transfer in a message of the user, if the role has neither accepted nor rejected the
 * transfer. Returns undefined for all other messages.
 */
export function getPendingMoneyTransfer({
  role,
  content,
}: LocalMessage): TransferMessageContent | undefined {
  const action = role === 'user' ? parseMessageContent(content) : undefined;
  return action?.type === 'transfer' && action.status === 'pending' ? action : undefined;
}

export const isPendingMoneyTransfer = (message: LocalMessage): boolean =>
  getPendingMoneyTransfer(message) !== undefined;

/**
 * Returns the type of the last message, if it is one of `types` and the message comes from `role`.
 */
export function getLastMessageType<T extends string>(
  messages: readonly LocalMessage[],
  types: readonly T[],
  role: MessageSenderType = 'user',
): T | undefined {
  const last = messages.at(-1);
  if (last?.role !== role) return undefined;
  const { type } = parseMessageContent(last.content);
  return types.find((known) => known === type);
}
