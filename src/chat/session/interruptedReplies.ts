import { persistedAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';

interface ReplyJob {
  jobId: string;
  /** The user's last message. */
  messageId: string;
  since: number;
}

/** The backend forgets its jobs some time. */
const LONGEST = 24 * 60 * 60_000;

/**
 * By chat, the job that writes the role's reply. It is paid for by then, so that it must not be
 * lost when the app is closed in the middle.
 */
const replyJobsAtom = persistedAtom<Record<string, ReplyJob>>('reply_jobs', {});

/** Those that somebody waits for. */
const awaitedIds = new Set<string>();

export function noteReplyJob(chatId: string, messages: LocalMessage[], jobId: string): void {
  const messageId = messages.findLast(({ role }) => role === 'user')?.id;
  if (!messageId || awaitedIds.has(jobId)) return;
  awaitedIds.add(jobId);
  const job = { jobId, messageId, since: Date.now() };
  store.set(replyJobsAtom, (jobs) => ({ ...jobs, [chatId]: job }));
}

/** Nobody waits for the job any longer. One that is not over is taken up again later. */
export function leaveReplyJob(chatId: string, jobId: string, isOver: boolean): void {
  awaitedIds.delete(jobId);
  if (isOver && store.get(replyJobsAtom)[chatId]?.jobId === jobId) forget(chatId);
}

const forget = (chatId: string): void =>
  store.set(replyJobsAtom, ({ [chatId]: _, ...others }) => others);

/** The job of a reply to these messages that nobody has waited for to its end. It says so once. */
export function takeInterruptedReply(chatId: string, messages: LocalMessage[]): string | undefined {
  const job = store.get(replyJobsAtom)[chatId];
  if (!job || awaitedIds.has(job.jobId)) return undefined;
  if (!messages.some(({ id }) => id === job.messageId)) return undefined;
  const isAnswered = messages.some(
    ({ role, createdAt }) => role === 'assistant' && createdAt > job.since,
  );
  if (isAnswered || Date.now() - job.since > LONGEST) {
    forget(chatId);
    return undefined;
  }
  awaitedIds.add(job.jobId);
  return job.jobId;
}
