import { setTimeout as delay } from 'node:timers/promises';
import type { AiJobResult } from '../ai/chatJob';
import { preventBillRefund, startJob } from '../ai/jobs';
import type { RoleRow } from '../bots/bots';
import type { BackendContext } from '../context';
import { charge } from '../economy/balance';
import { ApiError } from '../http/errors';
import type { Locale } from '../http/texts';
import { createCommunityContentJob, parseGeneratedPostsAndComments } from './communityBrief';
import type { GeneratedPostsAndComments, PostOrCommentWritingTask } from './communityBrief';
import { getOrCreateCommunity, setCommunityStatus } from './communities';
import { getFictionalUserNames } from './neighbours';
import { parseRoleFields } from './posts';

/** Duration of a generation. Long enough for users to notice that something is being written. */
const GENERATION_DURATION_MS = 5000;

export interface PostOrCommentGenerationRequest {
  bot: RoleRow;
  locale: Locale;
  /**
   * The path of the HTTP request that started the generation. To make a generation fail, tests add
   * a `SimulatedFault` with this path, and with "JOB" instead of an HTTP method.
   */
  path: string;
  price: number;
  billTitle: string;
  task: Pick<PostOrCommentWritingTask, 'posts' | 'comments' | 'before'>;
  /** Stores the new posts or comments. Returns false if there are none. */
  store: (written: GeneratedPostsAndComments) => boolean;
}

const FAILED_RESULT: AiJobResult = { status: 'failed' };

async function generatePostsOrComments(
  context: BackendContext,
  { bot, locale, path, task, store }: PostOrCommentGenerationRequest,
) {
  const { nickname = '', persona, description } = parseRoleFields(bot);
  const brief: PostOrCommentWritingTask = {
    language: locale,
    role: { id: bot.id, name: nickname, about: persona ?? description ?? '' },
    others: Object.values(getFictionalUserNames(locale, nickname)),
    ...task,
  };
  const fault = context.faults.take('JOB', path);
  const [result] = await Promise.all([
    context.model.answer(createCommunityContentJob(brief)),
    delay(fault?.delay ?? GENERATION_DURATION_MS, undefined, { ref: false }),
  ]);
  if (fault?.status) return FAILED_RESULT;
  if (result.status !== 'completed') return result;
  const written = parseGeneratedPostsAndComments(result.completion);
  // If the backend was stopped while the model was writing, the database is closed and nothing can
  // be stored.
  if (!written || !context.db.open) return FAILED_RESULT;
  const hasContent = context.db.transaction(() => store(written))();
  return hasContent ? result : FAILED_RESULT;
}

/**
 * Starts to write posts or comments in the background. Each community has at most one generation at
 * a time. If the generation fails, the user does not pay.
 */
export function startPostOrCommentGeneration(
  context: BackendContext,
  userId: string,
  order: PostOrCommentGenerationRequest,
): { id: string } {
  const { bot, price, billTitle } = order;
  const { db } = context;
  if (getOrCreateCommunity(context, bot.id).status === 'GENERATING') {
    throw new ApiError(409, 'CommunityIsGenerating');
  }

  const work = async (bill?: number | bigint) => {
    const result = await generatePostsOrComments(context, order).catch((error: Error) => {
      context.log(`A community could not be written: ${error.stack}`);
      return FAILED_RESULT;
    });
    // If the backend was stopped, the database is closed. At its next start, the backend marks this
    // generation as failed.
    if (!db.open) return result;
    const isCompleted = result.status === 'completed';
    setCommunityStatus(context, bot.id, isCompleted ? 'IDLE' : 'FAILED');
    // Make the bill final now. Otherwise, it would be refunded, because the app never fetches the
    // result of this job.
    if (isCompleted && bill !== undefined) preventBillRefund(context, bill);
    return result;
  };
  return db.transaction(() => {
    const bill = price > 0 ? charge(context, userId, billTitle, price) : undefined;
    setCommunityStatus(context, bot.id, 'GENERATING');
    return startJob(context, userId, () => work(bill), { bill });
  })();
}
