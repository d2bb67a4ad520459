import { createHash, randomUUID } from 'node:crypto';
import { inspect } from 'node:util';
import type { AiJobDetails } from '@/ai/jobs/pollResult';
import type { SERVER_ERROR_TEXT } from '@/core/api/failures';
import type { BackendContext } from '../context';
import { refundCharge } from '../economy/balance';
import { notFound } from '../http/errors';
import type { AiJobResult } from './chatJob';

/** How long the results of jobs are kept. */
const JOB_TTL_MS = 7 * 24 * 60 * 60_000;

/** If the app does not fetch the result of a job within this time, the price is refunded. */
const RESULT_FETCH_TIMEOUT_MS = 10 * 60_000;

/**
 * Means "Something went wrong on the server". The app uses this Chinese text as the key of the
 * translation.
 */
const GENERAL_SERVER_ERROR_TEXT: typeof SERVER_ERROR_TEXT = '服务器出了点问题，请稍后再试';

/**
 * Whether the model has written nothing that the app can show: only JSON syntax, or an empty list
 * of messages. The user does not pay for such a completion.
 */
const isEmptyCompletion = (completion: string): boolean =>
  /^(json|null|[\s`"[\]{}])*((messages|turns)"\s*:\s*\[\s*\][^]*)?$/.test(completion);

/** A job that the server had not finished when it stopped. The job runs again after the restart. */
export interface InterruptedAiJob {
  id: string;
  bill: number | null;
  request: string;
}

/**
 * Returns the unfinished jobs that must run again after a restart of the server, because the app
 * may still ask for their results. Marks all other unfinished jobs as failed, and refunds their
 * price.
 */
export const claimInterruptedAiJobs = ({ db, now }: BackendContext): InterruptedAiJob[] =>
  db.transaction(() => {
    const interrupted = db
      .prepare(
        `SELECT id, bill_id AS bill, request FROM ai_jobs
         WHERE status = 'pending' AND request IS NOT NULL AND created_at > ?`,
      )
      .all(now() - RESULT_FETCH_TIMEOUT_MS) as InterruptedAiJob[];
    const isLost = `status = 'pending' AND id NOT IN (SELECT value FROM json_each(?))`;
    const resumedIds = JSON.stringify(interrupted.map(({ id }) => id));
    // Refund the jobs that will not run again, by deleting their bills. Do this before these jobs
    // are marked as failed, because `isLost` only matches pending jobs.
    db.prepare(`DELETE FROM bills WHERE id IN (SELECT bill_id FROM ai_jobs WHERE ${isLost})`).run(
      resumedIds,
    );
    db.prepare(`UPDATE ai_jobs SET status = 'failed' WHERE ${isLost}`).run(resumedIds);
    // Delete the stored requests, so that each job is resumed only once. Otherwise, a job that
    // crashes the server would do so after every restart.
    db.prepare('UPDATE ai_jobs SET request = NULL WHERE request IS NOT NULL').run();
    db.prepare('DELETE FROM ai_jobs WHERE created_at < ?').run(now() - JOB_TTL_MS);
    return interrupted;
  })();

/**
 * Makes a charge final, because the user has received the result. Refunds find a bill through its
 * job, so a bill without this link is never refunded.
 */
export const preventBillRefund = ({ db }: BackendContext, bill: number | bigint) =>
  db.prepare('UPDATE ai_jobs SET bill_id = NULL WHERE bill_id = ?').run(bill);

/**
 * If the app has not fetched the result of a job in time, refunds the price. The app will order the
 * same work again, and the user must not pay twice.
 */
export const refundUndeliveredAiJobs = ({ db, now }: BackendContext, userId: string) =>
  db
    .prepare(
      `DELETE FROM bills WHERE id IN (
         SELECT bill_id FROM ai_jobs
         WHERE bill_id IS NOT NULL AND user_id = ? AND created_at < ? AND status = 'completed'
       )`,
    )
    .run(userId, now() - RESULT_FETCH_TIMEOUT_MS);

/** Returns the id of a job. The same user and idempotency key always result in the same id. */
export const createJobId = (userId: string, key: string): string =>
  createHash('sha256').update(`${userId} ${key}`).digest('hex').slice(0, 32);

const hasJob = ({ db }: BackendContext, id: string): boolean =>
  db.prepare('SELECT 1 FROM ai_jobs WHERE id = ?').get(id) !== undefined;

/**
 * Starts a job, or returns the existing job with the same idempotency key. So the user pays only
 * once if the app repeats a request, for example after a lost response. Failed jobs start again.
 */
export function getOrStartJob(
  context: BackendContext,
  userId: string,
  key: string | undefined,
  start: (id?: string) => { id: string },
): { id: string } {
  // Use one transaction, so that a crash cannot leave a bill without its job.
  return context.db.transaction(() => {
    if (!key) return start();
    const id = createJobId(userId, key);
    context.db
      .prepare("DELETE FROM ai_jobs WHERE id = ? AND status IN ('failed', 'rejected')")
      .run(id);
    return hasJob(context, id) ? { id } : start(id);
  })();
}

interface JobOptions {
  bill?: number | bigint;
  id?: string;
  /** The request. Only set if the job can run again after a restart of the server. */
  request?: object;
}

/**
 * Starts an AI job and returns its id without waiting for the result, which the app polls for. If
 * the job fails, the bill is refunded.
 */
export function startJob(
  context: BackendContext,
  userId: string,
  work: () => Promise<AiJobResult>,
  { bill, id = randomUUID(), request }: JobOptions = {},
): { id: string } {
  context.db
    .prepare(
      'INSERT INTO ai_jobs (id, user_id, bill_id, created_at, request) VALUES (?, ?, ?, ?, ?)',
    )
    .run(id, userId, bill ?? null, context.now(), request ? JSON.stringify(request) : null);
  void runJob(context, id, work, bill);
  return { id };
}

/** Runs a job and stores its result. Never rejects: errors are logged and the job fails. */
export async function runJob(
  context: BackendContext,
  id: string,
  work: () => Promise<AiJobResult>,
  bill?: number | bigint | null,
): Promise<void> {
  const { db, log } = context;
  const result = await work().catch((error: Error): AiJobResult => {
    log(`An AI job failed: ${inspect(error)}`);
    return { status: 'failed' };
  });
  // If the server was stopped during the job, the database is closed and the result cannot be
  // stored. `claimInterruptedAiJobs` handles the job at the next start.
  if (!db.open) return;
  const isSuccessful = result.status === 'completed' && !isEmptyCompletion(result.completion);
  if (bill && !isSuccessful) refundCharge(context, bill);
  storeResult(db, id, result);
}

function storeResult(db: BackendContext['db'], id: string, result: AiJobResult): void {
  db.prepare(
    `UPDATE ai_jobs SET status = ?, completion = ?, error = ?, reject_warning = ?, request = NULL
     WHERE id = ?`,
  ).run(
    result.status,
    result.status === 'completed' ? result.completion : null,
    (result.status === 'failed' && result.error) || null,
    (result.status === 'rejected' && result.warning) || null,
    id,
  );
}

interface JobRow {
  bill_id: number | null;
  status: AiJobResult['status'] | 'pending';
  completion: string | null;
  error: string | null;
  reject_warning: string | null;
}

/**
 * Returns the state of a user's job. If the job is completed, also makes its price final: the
 * server only refunds results that the app has not fetched.
 */
export function readJob(context: BackendContext, userId: string, id: string) {
  const job = context.db
    .prepare(
      `SELECT status, completion, error, reject_warning, bill_id
       FROM ai_jobs WHERE id = ? AND user_id = ?`,
    )
    .get(id, userId) as JobRow | undefined;
  if (!job) throw notFound('JobNotFound');
  if (job.status === 'completed' && job.bill_id !== null) preventBillRefund(context, job.bill_id);
  return {
    status: job.status,
    completion: job.completion ?? undefined,
    errMsg: job.error ?? (job.status === 'failed' ? GENERAL_SERVER_ERROR_TEXT : undefined),
    rejectWarning: job.reject_warning ?? undefined,
  } satisfies AiJobDetails & { rejectWarning?: string };
}
