import { setTimeout as pause } from 'node:timers/promises';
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

/** Long enough for people to see that something is being made. */
const usualMs = 5000;

export interface Order {
  bot: BotRow;
  locale: Locale;
  /** Where it was asked for; faults find it there. */
  path: string;
  price: number;
  billTitle: string;
  task: Pick<Brief, 'posts' | 'comments' | 'before'>;
  /** Keeps what was written; false when there is nothing to keep. */
  keep: (written: Written) => boolean;
}

const failed: JobResult = { status: 'failed' };

async function write(context: Context, { bot, locale, path, task, keep }: Order) {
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
    pause(fault?.delay ?? usualMs, undefined, { ref: false }),
  ]);
  if (fault?.status) return failed;
  if (result.status !== 'completed') return result;
  const written = readAnswer(result.completion);
  const isKept = !!written && context.db.open && context.db.transaction(() => keep(written))();
  return isKept ? result : failed;
}

/** Begins to write. Only one generation runs in a community, and a failed one costs nothing. */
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
    // Before the answer of a stopped server can be asked for, it is tidied up.
    if (!db.open) return result;
    const isDone = result.status === 'completed';
    setStatus(context, bot.id, isDone ? 'IDLE' : 'FAILED');
    // The community has what was written, and nobody fetches it from the job.
    if (isDone && bill !== undefined) finaliseBill(context, bill);
    return result;
  };
  return db.transaction(() => {
    const bill = price > 0 ? charge(context, userId, billTitle, price) : undefined;
    setStatus(context, bot.id, 'GENERATING');
    return startJob(context, userId, () => work(bill), { bill });
  })();
}
