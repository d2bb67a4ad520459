import type { Connection } from '@/platform/database';
import { getDatabase } from '@/store/db/connection';
import { MessageRepository } from '@/store/messages/MessageRepository';
import type { Samples } from '../figures';

const CHAT = 'chat-7';
const METHODS = ['execute', 'run', 'first', 'all'] as const;

type Work = () => Promise<unknown>;

/** Does the work and gives a repetition of what it asked of the driver. */
async function record(driver: Connection, work: Work): Promise<Work> {
  const original = { ...driver };
  const calls: Work[] = [];
  for (const method of METHODS) {
    const ask = original[method] as (...args: unknown[]) => Promise<never>;
    driver[method] = (...args: unknown[]) => {
      calls.push(() => ask(...args));
      return ask(...args);
    };
  }
  await work().finally(() => Object.assign(driver, original));
  return async () => {
    for (const call of calls) await call();
  };
}

interface Options {
  runs: number;
  /** How often a run does the work, since the clock of a page is too coarse for a single read. */
  times?: number;
  before?: Work;
}

async function measure(work: Work, { runs, times = 1, before }: Options): Promise<Samples> {
  const database = await getDatabase();
  // A transaction is given the driver itself.
  const driver = await database.transaction(async (connection) => connection);
  await before?.();
  const ways = { taken: work, floor: await record(driver, work) };
  const samples: Samples = { taken: [], floor: [] };
  for (let run = 0; run < runs; run += 1) {
    // Each goes first as often as second.
    const order = run % 2 ? (['taken', 'floor'] as const) : (['floor', 'taken'] as const);
    for (const way of order) {
      await before?.();
      const start = performance.now();
      for (let i = 0; i < times; i += 1) await ways[way]();
      samples[way].push((performance.now() - start) / times);
    }
  }
  return samples;
}

/** What the message store does, beside the same SQL sent straight to the driver. */
export async function measureStore() {
  const messages = await MessageRepository.getAllMessages(CHAT);
  const { id } = messages[messages.length >> 1]!;
  const received = Array.from({ length: 1000 }, (_, i) => ({
    ...messages[i % messages.length]!,
    id: crypto.randomUUID(),
  }));
  const often = { runs: 60, times: 10 };
  return {
    reads: {
      'newest page': await measure(() => MessageRepository.getMessages(CHAT), often),
      'page before a message': await measure(
        () => MessageRepository.getMessages(CHAT, { beforeId: id }),
        often,
      ),
      'window around a message': await measure(
        () => MessageRepository.getMessageWindow(CHAT, id),
        often,
      ),
      'search by a word': await measure(
        () => MessageRepository.searchMessages(CHAT, 'number 99'),
        often,
      ),
    },
    writes: {
      'storing 1,000 received messages': await measure(
        () => MessageRepository.insertBatch('received', received),
        { runs: 20, before: () => MessageRepository.deleteAllByChatId('received') },
      ),
    },
  };
}
