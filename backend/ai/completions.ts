import { z } from 'zod';
import { createRoleNotFoundError, findRole } from '../bots/bots';
import { getWritableConversationOrThrow } from '../chat/conversations';
import type { BackendContext } from '../context';
import { charge } from '../economy/balance';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import type { AiJobResult } from './chatJob';
import { claimInterruptedAiJobs, getOrStartJob, readJob, runJob, startJob } from './jobs';
import { getModelPricePerReply } from './modelChoices';

const completionRequestSchema = z.object({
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
type CompletionRequest = z.infer<typeof completionRequestSchema>;

/**
 * Price of a round in a group, in Pirra (the app's currency). One request writes the replies of
 * several roles, and the price does not depend on the model.
 */
const GROUP_CHAT_REPLIES_PRICE = 2;
const MAX_REQUEST_BYTES = 4 * 1024 * 1024;

/**
 * Returns the price in Pirra, the app's currency. Requests without a bill title are free, for
 * example summaries, proactive messages and a role's decision about a transfer.
 */
function getAiJobPrice(
  { billTitle, type, routingKey }: CompletionRequest,
  isGroup: boolean,
): number {
  if (!billTitle || type?.endsWith('_free')) return 0;
  return isGroup ? GROUP_CHAT_REPLIES_PRICE : getModelPricePerReply(routingKey);
}

export const createCompletionRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute(
    'POST',
    '/v1/ai/chat/completions/async',
    (request) => {
      const { userId } = request;
      const job = request.body(completionRequestSchema);
      const { billTitle = '', botTemplateId, botSettingVersion, cid, idempotencyKey } = job;
      return getOrStartJob(context, userId, idempotencyKey, (id) => {
        const chat = cid ? getWritableConversationOrThrow(context, userId, cid) : undefined;
        if (botTemplateId)
          rejectOutdatedRoleSettings(context, userId, botTemplateId, botSettingVersion);
        const price = getAiJobPrice(job, chat?.type === 'GROUP');
        const bill = price > 0 ? charge(context, userId, billTitle, price) : undefined;
        return startJob(context, userId, () => runModel(context, job), { bill, id, request: job });
      });
    },
    { limit: MAX_REQUEST_BYTES },
  ),
  createAuthenticatedRoute('GET', '/v1/ai/chat/completions/details', (request) =>
    readJob(context, request.userId, request.fields(z.object({ id: z.string() })).id),
  ),
];

async function runModel(context: BackendContext, job: CompletionRequest): Promise<AiJobResult> {
  const result = await context.model.answer(job);
  const isAnswered = context.db.open && result.status === 'completed';
  if (isAnswered && job.botTemplateId) incrementRoleReplyCount(context, job.botTemplateId);
  return result;
}

/**
 * Restarts the jobs that were interrupted when the server stopped. The app still polls for their
 * results.
 */
export const restartInterruptedAiJobs = (context: BackendContext): void =>
  claimInterruptedAiJobs(context).forEach(({ id, bill, request }) => {
    const work = async () => runModel(context, completionRequestSchema.parse(JSON.parse(request)));
    void runJob(context, id, work, bill);
  });

/**
 * Throws if the role was deleted, or if its settings have changed since the app last fetched them.
 */
function rejectOutdatedRoleSettings(
  context: BackendContext,
  userId: string,
  botId: string,
  version?: string,
): void {
  const bot = findRole(context, botId);
  if (!bot || (bot.owner_id !== userId && !bot.is_public)) throw createRoleNotFoundError();
  if (bot.deleted) throw new ApiError(404, 'BotChatNotFound', { code: 1212 });
  if (version !== String(bot.version)) {
    throw new ApiError(409, 'BotSettingVersionConflict', { code: 1213 });
  }
}

const incrementRoleReplyCount = ({ db }: BackendContext, botId: string) =>
  db.prepare('UPDATE bots SET chat_rounds = chat_rounds + 1 WHERE id = ?').run(botId);
