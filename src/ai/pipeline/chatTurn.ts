import { readContent, type LocalMessage, type MessageRole, type TransferAction } from '@/model';

const IN_WORK = ['uploading', 'recognizing'];

/** An image or voice message of the user is not understood yet, so that a reply would miss it. */
export const hasPendingRecognition = (messages: readonly LocalMessage[]): boolean =>
  messages.some(({ role, content }) => {
    if (role !== 'user') return false;
    const action = readContent(content);
    const isMedia = action.type === 'user_image' || action.type === 'user_voice';
    return isMedia && IN_WORK.includes(action.status ?? '');
  });

/** The last message when it is the user's transfer, in one of the statuses when any are given. */
export function getLastTransferMessage(
  messages: readonly LocalMessage[],
  statuses?: readonly TransferAction['status'][],
): LocalMessage | null {
  const last = messages.at(-1);
  if (last?.role !== 'user') return null;
  const action = readContent(last.content);
  if (action.type !== 'transfer') return null;
  return !statuses || statuses.includes(action.status) ? last : null;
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
