import type { JobState } from '../../jobs/completionJob';

/** What is known of an answer after a try to get it. */
export interface Attempt {
  /** The session has ended, or another tab has the chats: whoever has them next sees to it. */
  isHandedOver?: boolean;
  /** The answer is there, or nobody wants it any more. */
  isDone?: boolean;
  /** The role was not asked, since something comes before that, such as what a picture shows. */
  isPutOff?: boolean;
  /** How far its order has come, or had come before if this try failed sooner than that. */
  order?: JobState;
  isOffline?: boolean;
  /** An open chat tells of the failure, and looks at what it owes with each change of its list. */
  isShown?: boolean;
}

/**
 * An answer that is settled is not asked for again. One that waits is, as soon as somebody looks at
 * what is owed, and one that rests only when the user wants it or the chat is opened anew.
 */
export type Debt = 'settled' | 'waits' | 'rests';

/**
 * What becomes of an answer that a role owes. What may have been paid for is asked for again, by the
 * same key, and so is what only lacked a network. All else has failed for good.
 */
export function judgeDebt(attempt: Attempt): Debt {
  const { isHandedOver, isDone, isPutOff, order, isOffline, isShown } = attempt;
  if (isHandedOver) return 'waits';
  if (isDone) return 'settled';
  if (isPutOff) return 'waits';
  if (order === 'ended') return 'settled';
  if (isOffline) return 'waits';
  if (!order) return 'settled';
  // A job is only looked at. A new order takes its time, and "Try again" away from under a finger.
  return order === 'ordered' && isShown ? 'rests' : 'waits';
}
