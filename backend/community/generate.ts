import { setTimeout as delay } from 'node:timers/promises';
import type { JobResult } from '../ai/chatJob';
import { finaliseBill, startJob } from '../ai/jobs';
import type { BotRow } from '../bots/bots';
import type { Context } from '../context';
import { charge } from '../economy/balance';
import { ApiError } from '../http/errors';
import type { Locale } from '../http/texts';
import { readAnswer, toJob } from './brief';
import type { Brief, Written } from './brief';
import { readCommunity, setStatus } from './communities';
import { getNeighbours } from './neighbours';
import { roleOf } from './posts';

/** Long enough for users to notice that something is being written. */
const usualMs = 5000;

export interface Order {
  bot: BotRow;
  locale: Locale;
  /** Path of the request. Faults with the method "JOB" match it. */
  path: string;
  price: number;
  billTitle: string;
  task: Pick<Brief, 'posts' | 'comments' | 'before'>;
  /** Stores what was written. Returns false if there was nothing to store. */
  store: (written: Written) => boolean;
}

const failed: JobResult = { status: 'failed' };

async function write(context: Context, { bot, locale, path, task, store }: Order) {
  const { nickname = '', persona, description } = roleOf(bot);
  const brief: Brief = {
    language: locale,
    role: { id: bot.id, name: nickname, about: persona ?? description ?? '' },
    others: Object.values(getNeighbours(locale, nickname)),
    ...task,
  };
  const fault = context.faults.take('JOB', path);
  const [result] = await Promise.all([
    context.model.answer(toJob(brief)),
    delay(fault?.delay ?? usualMs, undefined, { ref: false }),
  ]);
  if (fault?.status) return failed;
  if (result.status !== 'completed') return result;
  const written = readAnswer(result.completion);
  // The backend may have stopped in the meantime.
  if (!written || !context.db.open) return failed;
  const hasContent = context.db.transaction(() => store(written))();
  return hasContent ? result : failed;
}

/**
 * Starts to write posts or comments. A community has one generation at a time, and a failed one
 * costs nothing.
 */
export function generate(context: Context, userId: string, order: Order): { id: string } {
  const { bot, price, billTitle } = order;
  const { db } = context;
  if (readCommunity(context, bot.id).status === 'GENERATING') {
    throw new ApiError(409, 'CommunityIsGenerating');
  }

  const work = async (bill?: number | bigint) => {
    const result = await write(context, order).catch((error: Error) => {
      context.log(`A community could not be written: ${error.stack}`);
      return failed;
    });
    // The backend has stopped. At its next start it marks the generation as failed.
    if (!db.open) return result;
    const isDone = result.status === 'completed';
    setStatus(context, bot.id, isDone ? 'IDLE' : 'FAILED');
    // The result is already stored in the community and the app never fetches it from the job, so
    // the bill must be final now.
    if (isDone && bill !== undefined) finaliseBill(context, bill);
    return result;
  };
  return db.transaction(() => {
    const bill = price > 0 ? charge(context, userId, billTitle, price) : undefined;
    setStatus(context, bot.id, 'GENERATING');
    return startJob(context, userId, () => work(bill), { bill });
  })();
}
