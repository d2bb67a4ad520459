import { isRefused, type ApiRequestOptions } from '@/core/api';
import { AbortedError, getSessionSignal, inTurn } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { forgetDeletedMemories } from './deletedMemories';
import { isMemoryAlreadyExistsError, markMemoryAsExisting } from './existingMemory';
import {
  createChatMemory,
  deleteChatMemory,
  updateChatMemory,
  type RemoteMemory,
} from './memoryApi';
import { getStoredMemoryList, storeMemoryList } from './storeMemoryList';

/** What the server has yet to hear of a role's memories. */
export interface MemoryChanges {
  creates: MemoryItem[];
  updates: MemoryItem[];
  deletions: MemoryItem[];
}

type Answers = Map<string | undefined, MemoryItem>;

interface SendResult {
  /** The memories that the server took, as it knows them, by the client ids that they were sent under. */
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

const readAnswer = (item: MemoryItem, answer?: Partial<RemoteMemory>): MemoryItem => ({
  ...item,
  id: answer?.id || item.id,
  clientMemoryId: answer?.clientMemoryId || item.clientMemoryId,
  clientMemoryTs: answer?.clientMemoryTs || item.clientMemoryTs,
  pendingUpdate: undefined,
});

/** First what has changed, then what is new, then what is gone. */
async function send(
  { creates, updates, deletions }: MemoryChanges,
  { cid, serverId }: Contact,
  isOver: () => boolean,
  options?: ApiRequestOptions,
): Promise<SendResult> {
  const answers: Answers = new Map();

  const change = async (item: MemoryItem): Promise<unknown> => {
    const { clientMemoryId, content } = item;
    if (!cid || !clientMemoryId) return false;
    const answer = await updateChatMemory({ cid, clientMemoryId, content }, options);
    return answers.set(clientMemoryId, readAnswer(item, answer));
  };

  const create = async (item: MemoryItem): Promise<unknown> => {
    const { clientMemoryId, clientMemoryTs, content } = item;
    if (!cid || !serverId || !clientMemoryId || !clientMemoryTs) return false;
    const memory = { clientMemoryId, cid, memberId: serverId, content, clientMemoryTs };
    try {
      const answer = await createChatMemory(memory, options);
      return answers.set(clientMemoryId, readAnswer(item, answer));
    } catch (error) {
      if (!isMemoryAlreadyExistsError(error)) throw error;
      const existing = markMemoryAsExisting(item, clientMemoryId);
      answers.set(clientMemoryId, { ...existing, pendingUpdate: true });
      // Its words may have changed since the request that got through.
      return change(existing);
    }
  };

  const update = async (item: MemoryItem): Promise<unknown> => {
    try {
      return await change(item);
    } catch (error) {
      if (!isRefused(error, [404])) throw error;
      // It was deleted on another device, and the user has given it new words here.
      return create(item);
    }
  };

  const remove = async ({ clientMemoryId }: MemoryItem): Promise<unknown> => {
    if (!cid || !clientMemoryId) return false;
    try {
      await deleteChatMemory(cid, clientMemoryId, options);
    } catch (error) {
      if (!isRefused(error, [404])) throw error;
    }
    if (!isOver()) forgetDeletedMemories(cid, [clientMemoryId]);
    return true;
  };

  const failedUpdates = await sendAll(updates, update);
  // The oldest first, so that the server has them in their order.
  const failedCreates = isOver() ? [] : await sendAll(creates.toReversed(), create);
  const undeleted = isOver() ? [] : await sendAll(deletions, remove);
  return {
    answers,
    undeleted,
    failureCount: failedUpdates.length + failedCreates.length + undeleted.length,
  };
}

/** Writes into a list what the server has answered, and leaves the rest of it alone. */
export const takeAnswers = (list: readonly MemoryItem[], answers: Answers): MemoryItem[] =>
  list.map((item) => {
    const answer = item.clientMemoryId && answers.get(item.clientMemoryId);
    if (!answer) return item;
    // Words that were written during the request have yet to be sent.
    const isCurrent = item.content === answer.content;
    return { ...answer, content: item.content, ...(!isCurrent && { pendingUpdate: true }) };
  });

/**
 * Tells the server of changes, and keeps what it answers. One sending waits for the other, or older
 * words could arrive after newer ones; what is to be sent is asked for when its turn has come.
 * Answers nothing when the session has ended or the role is gone.
 */
export function sendMemories(
  role: Contact,
  getChanges: () => MemoryChanges,
  options?: ApiRequestOptions,
): Promise<SendResult | undefined> {
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === role.id);

  return inTurn('memories', async () => {
    if (!findRole()) return undefined;
    const result = await send(getChanges(), role, () => !findRole(), options);
    const current = findRole();
    if (!current) return undefined;
    // The role may have come to remember more during the requests.
    const list = getStoredMemoryList(current);
    if (result.answers.size > 0) storeMemoryList(current, takeAnswers(list, result.answers));
    return result;
  }).catch((error: unknown) => {
    if (error instanceof AbortedError) return undefined;
    throw error;
  });
}
