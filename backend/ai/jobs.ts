import { createHash, randomUUID } from 'node:crypto';
import type { JobDetails } from '@/ai/jobs/pollResult';
import type { Context } from '../context';
import { cancelBill } from '../economy/balance';
import { notFound } from '../http/errors';
import type { JobResult } from './chatJob';

const keptMs = 7 * 24 * 60 * 60_000;

/** An app that waits for an answer fetches it long before that. */
const patienceMs = 10 * 60_000;

/** Jobs that were running when the backend stopped will not end by themselves. */
export function tidyJobs({ db, now }: Context): void {
  db.transaction(() => {
    db.prepare(
      `DELETE FROM bills WHERE id IN (SELECT bill_id FROM ai_jobs WHERE status = 'pending')`,
    ).run();
    db.prepare(
      `UPDATE ai_jobs SET status = 'failed', error = 'The server was restarted.'
       WHERE status = 'pending'`,
    ).run();
    db.prepare('DELETE FROM ai_jobs WHERE created_at < ?').run(now() - keptMs);
  })();
}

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
 * Starts a job and answers its id at once; the result is read later. What was charged for it is
 * taken back unless it is completed.
 */
export function startJob(
  context: Context,
  userId: string,
  work: () => Promise<JobResult>,
  bill?: number | bigint,
  id: string = randomUUID(),
): { id: string } {
  const { db, now, log } = context;
  db.prepare('INSERT INTO ai_jobs (id, user_id, bill_id, created_at) VALUES (?, ?, ?, ?)').run(
    id,
    userId,
    bill ?? null,
    now(),
  );
  void work()
    .catch((error: Error): JobResult => {
      log(`An AI job failed: ${error.stack}`);
      return { status: 'failed', error: 'The answer could not be made.' };
    })
    .then((result) => {
      if (!db.open) return;
      // A model may have nothing to say.
      const isDone = result.status === 'completed' && result.completion !== '';
      if (bill !== undefined && !isDone) cancelBill(context, bill);
      finishJob(db, id, result);
    });
  return { id };
}

function finishJob(db: Context['db'], id: string, result: JobResult): void {
  db.prepare(
    'UPDATE ai_jobs SET status = ?, completion = ?, error = ?, reject_warning = ? WHERE id = ?',
  ).run(
    result.status,
    result.status === 'completed' ? result.completion : null,
    result.status === 'failed' ? result.error : null,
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
    errMsg: job.error ?? undefined,
    rejectWarning: job.reject_warning ?? undefined,
  } satisfies JobDetails & { rejectWarning?: string };
}
