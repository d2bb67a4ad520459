import { z } from 'zod';
import { botNotFound, findBot } from '../bots/bots';
import { requireOpenConversation } from '../chat/conversations';
import type { Context } from '../context';
import { charge } from '../economy/balance';
import { ApiError } from '../http/errors';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import type { JobResult } from './chatJob';
import { readJob, runJob, startJob, startOnce, tidyJobs } from './jobs';
import { priceOf } from './modelChoices';

const jobShape = z.object({
  routingKey: z.string().default('auto'),
  botTemplateId: z.string().optional(),
  botSettingVersion: z.coerce.string().optional(),
  cid: z.string().optional(),
  messages: z
    .array(z.object({ role: z.enum(['system', 'user', 'assistant']), content: z.string() }))
    .min(1),
  type: z.string().optional(),
  billTitle: z.string().max(200).optional(),
  idempotencyKey: z.string().max(200).optional(),
});

/** Several roles answer at once, whichever model speaks for them. */
const groupRoundPrice = 2;
const largestPrompt = 4 * 1024 * 1024;

export const completionRoutes = (context: Context): Route[] => [
  userRoute(
    'POST',
    '/v1/ai/chat/completions/async',
    (request) => {
      const { userId } = request;
      const job = request.body(jobShape);
      return startOnce(context, userId, job.idempotencyKey, (id) => {
        const chat = job.cid ? requireOpenConversation(context, userId, job.cid) : undefined;
        if (job.botTemplateId)
          checkVersion(context, userId, job.botTemplateId, job.botSettingVersion);
        // Only what has a title appears on the bill; the app's own helper jobs are free.
        const isFree = !job.billTitle || job.type?.endsWith('_free');
        const usualPrice = chat?.type === 'GROUP' ? groupRoundPrice : priceOf(job.routingKey);
        const price = isFree ? 0 : usualPrice;
        const bill = price ? charge(context, userId, job.billTitle ?? '', price) : undefined;
        return startJob(context, userId, () => answer(context, job), { bill, id, request: job });
      });
    },
    { limit: largestPrompt },
  ),
  userRoute('GET', '/v1/ai/chat/completions/details', (request) =>
    readJob(context, request.userId, request.fields(z.object({ id: z.string() })).id),
  ),
];

async function answer(context: Context, job: z.infer<typeof jobShape>): Promise<JobResult> {
  const result = await context.model.answer(job);
  const isAnswered = context.db.open && result.status === 'completed';
  if (isAnswered && job.botTemplateId) countRound(context, job.botTemplateId);
  return result;
}

/** Goes on with what a restart has cut off. Whoever waits for it notices nothing. */
export const resumeCompletions = (context: Context): void =>
  tidyJobs(context).forEach(({ id, bill, request }) => {
    void runJob(
      context,
      id,
      async () => answer(context, jobShape.parse(JSON.parse(request))),
      bill,
    );
  });

/** The role that a chat relies on must still be there, with the settings that the app knows. */
function checkVersion(context: Context, userId: string, botId: string, version?: string): void {
  const bot = findBot(context, botId);
  if (!bot || (bot.owner_id !== userId && !bot.is_public)) throw botNotFound();
  if (bot.deleted) throw new ApiError(404, 'BotChatNotFound', { code: 1212 });
  if (version !== String(bot.version)) {
    throw new ApiError(409, 'BotSettingVersionConflict', { code: 1213 });
  }
}

const countRound = ({ db }: Context, botId: string) =>
  db.prepare('UPDATE bots SET chat_rounds = chat_rounds + 1 WHERE id = ?').run(botId);
