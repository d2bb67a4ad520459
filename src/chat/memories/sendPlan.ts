import type { Contact, MemoryItem } from '@/model';
import {
  createChatMemory,
  deleteChatMemory,
  updateChatMemory,
  type RemoteMemory,
} from '@/roles/memorySync';
import { isMemoryAlreadyExistsError, markMemoryAsExisting } from './existingMemory';
import type { SavePlan } from './planSave';

type Answers = Map<string | undefined, Partial<MemoryItem>>;

export interface SendResult {
  /** What the server calls the memories that it took, by the client ids under which they were sent. */
  answers: Answers;
  /** Deletions that it did not take. */
  undeleted: MemoryItem[];
  failureCount: number;
}

/** Sends all at once and waits for all. Gives those that came to nothing. */
async function sendAll(
  items: readonly MemoryItem[],
  send: (item: MemoryItem) => Promise<unknown> | false,
): Promise<MemoryItem[]> {
  const outcomes = await Promise.all(
    items.map(async (item) => {
      try {
        return (await send(item)) !== false;
      } catch {
        // The API client has told the user, and the caller counts.
        return false;
      }
    }),
  );
  return items.filter((_, index) => !outcomes[index]);
}

const readAnswer = (item: MemoryItem, answer?: Partial<RemoteMemory>): Partial<MemoryItem> => ({
  id: answer?.id || item.id,
  clientMemoryId: answer?.clientMemoryId || item.clientMemoryId,
  clientMemoryTs: answer?.clientMemoryTs || item.clientMemoryTs,
  pendingUpdate: undefined,
});

/** Tells the server of a save: first what has changed, then what is new, then what is gone. */
export async function sendPlan(
  { creates, updates, deletions }: SavePlan,
  { cid, serverId }: Contact,
): Promise<SendResult> {
  const answers: Answers = new Map();

  const update = async (item: MemoryItem): Promise<unknown> => {
    const { clientMemoryId, content } = item;
    if (!cid || !clientMemoryId) return false;
    const answer = await updateChatMemory({ cid, clientMemoryId, content });
    return answers.set(clientMemoryId, readAnswer(item, answer));
  };

  const create = async (item: MemoryItem): Promise<unknown> => {
    const { clientMemoryId, clientMemoryTs, content } = item;
    if (!cid || !serverId || !clientMemoryId || !clientMemoryTs) return false;
    const memory = { clientMemoryId, cid, memberId: serverId, content, clientMemoryTs };
    try {
      const answer = await createChatMemory(memory);
      return answers.set(clientMemoryId, readAnswer(item, answer));
    } catch (error) {
      if (!isMemoryAlreadyExistsError(error)) throw error;
      const existing = markMemoryAsExisting(item, clientMemoryId);
      answers.set(clientMemoryId, { id: existing.id, pendingUpdate: true });
      // Its words may have changed since the request that got through.
      return update(existing);
    }
  };

  const remove = (item: MemoryItem) =>
    cid && item.clientMemoryId ? deleteChatMemory(cid, item.clientMemoryId) : false;

  const failedUpdates = await sendAll(updates, update);
  // The oldest first, so that the server has them in their order.
  const failedCreates = await sendAll(creates.toReversed(), create);
  const undeleted = await sendAll(deletions, remove);
  return {
    answers,
    undeleted,
    failureCount: failedUpdates.length + failedCreates.length + undeleted.length,
  };
}

/** Writes into a list what the server has answered, and leaves the rest of it alone. */
export const takeAnswers = (list: readonly MemoryItem[], answers: Answers): MemoryItem[] =>
  list.map((item) => ({ ...item, ...(item.clientMemoryId && answers.get(item.clientMemoryId)) }));
