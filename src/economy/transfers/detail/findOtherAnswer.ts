import { QUIETLY, waitBriefly } from '@/core/api';
import type { LocalMessage, TransferAction } from '@/model';
import { getChatMessages } from '@/store';

/** What the user has answered on another device. Without a word from the server, that is nothing. */
export async function findOtherAnswer(
  cid: string | undefined,
  { id, createdAt }: LocalMessage,
): Promise<TransferAction | undefined> {
  if (!cid) return undefined;
  const page = getChatMessages(cid, { beforeTimestamp: createdAt + 1, limit: 5 }, QUIETLY);
  const read = await waitBriefly(page.catch(() => undefined));
  const content = read?.messages.find(({ clientMessageId }) => clientMessageId === id)?.content;
  return content?.type === 'transfer' && content.status !== 'pending' ? content : undefined;
}
