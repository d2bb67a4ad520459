import { readContent, type LocalMessage, type MessageRole } from '@/model';
import { isBeingUnderstood } from './interruptedUploads';

/** An image or voice message of the user is not understood yet, so that a reply would miss it. */
export const hasPendingRecognition = (messages: readonly LocalMessage[]): boolean =>
  messages.some(isBeingUnderstood);

/** A transfer of the user that the role has not answered. */
export function isPendingTransfer({ role, content }: LocalMessage): boolean {
  const action = role === 'user' ? readContent(content) : undefined;
  return action?.type === 'transfer' && action.status === 'pending';
}

/** The last message's type when that side sent it and it is one of the given types. */
export function getLastMessageType<T extends string>(
  messages: readonly LocalMessage[],
  types: readonly T[],
  role: MessageRole = 'user',
): T | undefined {
  const last = messages.at(-1);
  if (last?.role !== role) return undefined;
  const { type } = readContent(last.content);
  return types.find((known) => known === type);
}
