import { createHash, randomUUID } from 'node:crypto';
import { inspect } from 'node:util';
import type { JobDetails } from '@/ai/jobs/pollResult';
import type { SERVER_TROUBLE } from '@/core/api/failures';
import type { Context } from '../context';
import { cancelBill } from '../economy/balance';
import { notFound } from '../http/errors';
import type { JobResult } from './chatJob';

const keptMs = 7 * 24 * 60 * 60_000;

/** An app that waits for an answer fetches it long before that. */
const patienceMs = 10 * 60_000;

/** The app says it in the user's language. */
const serverTrouble: typeof SERVER_TROUBLE = '服务器出了点问题，请稍后再试';

/** Brackets without words, or a reply whose list of messages is empty. */
const saysNothing = (completion: string): boolean =>
  /^(json|null|[\s`"[\]{}])*((messages|turns)"\s*:\s*\[\s*\][^]*)?$/.test(completion);

/** A job that the last stop of the server has cut off. */
export interface CutOffJob {
  id: string;
  bill: number | null;
  request: string;
}

/**
 * Jobs that were running when the backend stopped do not end by themselves. Gives those that can be
 * done again while their users still wait; the others have failed, and cost nothing.
 */
export const tidyJobs = ({ db, now }: Context): CutOffJob[] =>
  db.transaction(() => {
    const cutOff = db
      .prepare(
        `SELECT id, bill_id AS bill, request FROM ai_jobs
         WHERE status = 'pending' AND request IS NOT NULL AND created_at > ?`,
      )
      .all(now() - patienceMs) as CutOffJob[];
    const isLost = `status = 'pending' AND id NOT IN (SELECT value FROM json_each(?))`;
    const kept = JSON.stringify(cutOff.map(({ id }) => id));
    db.prepare(`DELETE FROM bills WHERE id IN (SELECT bill_id FROM ai_jobs WHERE ${isLost})`).run(
      kept,
    );
    db.prepare(`UPDATE ai_jobs SET status = 'failed' WHERE ${isLost}`).run(kept);
    // A job that the server may have stopped for gets one more try, and no third.
    db.prepare('UPDATE ai_jobs SET request = NULL WHERE request IS NOT NULL').run();
    db.prepare('DELETE FROM ai_jobs WHERE created_at < ?').run(now() - keptMs);
    return cutOff;
  })();

/** The user has what was charged for, so that nothing of it is taken back any more. */
export const settleBill = ({ db }: Context, bill: number | bigint) =>
  db.prepare('UPDATE ai_jobs SET bill_id = NULL WHERE bill_id = ?').run(bill);

/**
 * Takes back what was charged for answers that nobody has fetched: they were lost on the way or
 * came too late, and the user has asked and paid anew.
 */
export const refundLostAnswers = ({ db, now }: Context, userId: string) =>
  db
    .prepare(
      `DELETE FROM bills WHERE id IN (
         SELECT bill_id FROM ai_jobs
         WHERE bill_id IS NOT NULL AND user_id = ? AND created_at < ? AND status = 'completed'
       )`,
    )
    .run(userId, now() - patienceMs);

/** The id of the job that a user asks for with a key: the same each time. */
export const createJobId = (userId: string, key: string): string =>
  createHash('sha256').update(`${userId} ${key}`).digest('hex').slice(0, 32);

export const hasJob = ({ db }: Context, id: string): boolean =>
  db.prepare('SELECT 1 FROM ai_jobs WHERE id = ?').get(id) !== undefined;

/**
 * Starts a job that the app asks for once more when the answer was lost, or when it was closed before
 * it could read it. With the same key it is the same job, paid for once. One that has failed has cost
 * nothing, and begins anew.
 */
export function startOnce(
  context: Context,
  userId: string,
  key: string | undefined,
  start: (id?: string) => { id: string },
): { id: string } {
  // Nobody pays for a job that a crash has kept from being written down.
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
  /** With this the job can be done again after a restart. */
  request?: object;
}

/**
 * Starts a job and answers its id at once; the result is read later. What was charged for it is
 * taken back unless it is completed.
 */
export function startJob(
  context: Context,
  userId: string,
  work: () => Promise<JobResult>,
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

export async function runJob(
  context: Context,
  id: string,
  work: () => Promise<JobResult>,
  bill?: number | bigint | null,
): Promise<void> {
  const { db, log } = context;
  const result = await work().catch((error: Error): JobResult => {
    log(`An AI job failed: ${inspect(error)}`);
    return { status: 'failed' };
  });
  if (!db.open) return;
  const isDone = result.status === 'completed' && !saysNothing(result.completion);
  if (bill && !isDone) cancelBill(context, bill);
  finishJob(db, id, result);
}

function finishJob(db: Context['db'], id: string, result: JobResult): void {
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
  status: JobResult['status'] | 'pending';
  completion: string | null;
  error: string | null;
  reject_warning: string | null;
}

export function readJob(context: Context, userId: string, id: string) {
  const job = context.db
    .prepare(
      `SELECT status, completion, error, reject_warning, bill_id
       FROM ai_jobs WHERE id = ? AND user_id = ?`,
    )
    .get(id, userId) as JobRow | undefined;
  if (!job) throw notFound('JobNotFound');
  if (job.status === 'completed' && job.bill_id !== null) settleBill(context, job.bill_id);
  return {
    status: job.status,
    completion: job.completion ?? undefined,
    errMsg: job.error ?? (job.status === 'failed' ? serverTrouble : undefined),
    rejectWarning: job.reject_warning ?? undefined,
  } satisfies JobDetails & { rejectWarning?: string };
}
