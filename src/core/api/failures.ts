import { AxiosError } from 'axios';
import { toFields } from '../app/json';
import { AbortedError } from '../events/signals';
import { isApiFailure, type ApiErrorBody, type ApiFailure } from './apiFailure';
import type { ApiRequestOptions } from './types';

/** Nobody waits for what runs in the background, so its failures show no toast. */
export const QUIETLY: ApiRequestOptions = {
  hideErrorStatuses: Array.from({ length: 200 }, (_, i) => 400 + i),
};

/** Answers that an edit, a deletion or a look at a job would get again. */
export const FINAL_ANSWERS = [400, 403, 404, 410, 413, 422];

/** What the server said about a request that failed. */
export interface ServerAnswer extends ApiErrorBody {
  /** The HTTP status; 0 when there is none. */
  status: number;
}

interface Answer {
  status: unknown;
  body: Record<string, unknown>;
}

const keptAnswers = new WeakMap<object, Answer>();

/** Keeps the whole answer for `readFailure` where a caller gets only a part of it. */
export function keepAnswer<T extends object>(rejection: T, status: number, body: unknown): T {
  keptAnswers.set(rejection, { status, body: toFields(body) });
  return rejection;
}

/** The answer may have been kept, be in the response, in the cause, or be all that was thrown. */
function findAnswer(error: unknown): Answer {
  const fields = toFields(error);
  const kept = keptAnswers.get(fields);
  if (kept) return kept;
  // The cause of a request without an answer is the line's, whose words are for developers.
  if (fields.response || isApiFailure(error)) {
    const { status, data } = toFields(fields.response);
    return { status, body: toFields(data) };
  }
  if (fields.cause) return findAnswer(fields.cause);
  const body = error instanceof Error ? {} : fields;
  return { status: body.status, body };
}

const ifText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);
const ifNumber = (value: unknown) => (typeof value === 'number' ? value : undefined);

/** The one reader of failed requests, in whatever form a caller got hold of them. */
export function readFailure(failure: unknown): ServerAnswer {
  const { status, body } = findAnswer(failure);
  // A body may hold the whole reason in its `error` or `data`, or name it there once more.
  const all = { ...toFields(body.data), ...toFields(body.error), ...body };
  const { code, message, toast, error, extra } = all;
  return {
    status: ifNumber(status) ?? 0,
    code: ifNumber(code),
    message: ifText(message),
    toast: ifText(toast),
    error,
    extra: toFields(extra),
  };
}

/** Whether the server gave this answer, which has a number and a name. */
export function isAnswer(failure: unknown, code: number, name: string): boolean {
  return [readFailure(failure), toFields(failure)].some(
    (answer) => answer.code === code || answer.message === name,
  );
}

/**
 * Whether the server has looked at the request and will not have it. Everything else passes, like
 * a time-out or a server that is down, and the same request may succeed later.
 */
export const isRefused = (failure: unknown, statuses = [400, 413, 422]): boolean =>
  statuses.includes(readFailure(failure).status);

/** The request that failed, also behind what was made of its failure. */
export function findRequest(failure: unknown): ApiFailure | undefined {
  if (isApiFailure(failure)) return failure;
  const { cause } = toFields(failure);
  return cause ? findRequest(cause) : undefined;
}

/**
 * Whether nobody answered: the network is down, or the time was up. It chooses words; whether
 * something was done or paid for is a question for `mayHaveHappened`.
 */
export function isUnanswered(failure: unknown): boolean {
  const request = findRequest(failure);
  return !!request && !request.response && request.code !== AxiosError.ERR_CANCELED;
}

/**
 * Whether the server may have done what was asked, although no good answer came back: the line broke,
 * what stands before the server has lost its patience, or the session ended before anybody could
 * read the answer. A refusal says that it has not, and so does a fault of the app's own.
 */
export function mayHaveHappened(failure: unknown): boolean {
  const { status } = readFailure(failure);
  if (status) return status < 400 || status >= 500;
  return !!findRequest(failure) || failure instanceof AbortedError;
}

export const SERVER_TROUBLE = '服务器出了点问题，请稍后再试';

/** Callers answer these themselves. */
const QUIET_CODES = [1009, 1212];
const QUIET_MESSAGES = [
  'BotNotFound',
  'BotSettingVersionConflict',
  'BotChatForbidden',
  'BotChatNotFound',
];

/**
 * What the user reads about an answer, as a key for translation, or nothing when the server gave
 * no reason. The API client shows it, unless the request asked for silence.
 */
export function getServerWords(failure: unknown): string | undefined {
  const { code = 0, message: reason = '' } = readFailure(failure);
  if (QUIET_CODES.includes(code) || QUIET_MESSAGES.includes(reason)) return undefined;
  // What stands deeper in the body is meant for the app.
  const { status, body } = findAnswer(failure);
  const message = ifText(body.message);
  // A server in trouble speaks of itself: "Internal Server Error" tells the user nothing.
  const isInTrouble = message && (ifNumber(status) ?? 0) >= 500;
  return ifText(body.toast) ?? (isInTrouble ? SERVER_TROUBLE : message);
}
