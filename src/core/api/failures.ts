import { AxiosError } from 'axios';
import { isApiFailure, type ApiErrorBody } from './apiFailure';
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

type Fields = Record<string, unknown>;

const toFields = (value: unknown): Fields =>
  typeof value === 'object' && value !== null ? (value as Fields) : {};

/** A body may hold the whole reason in its `error` or `data`, or name it there once more. */
function toAnswer(status: unknown, body: unknown): Fields {
  const fields = toFields(body);
  return { ...toFields(fields.data), ...toFields(fields.error), ...fields, status };
}

const keptAnswers = new WeakMap<object, Fields>();

/** Keeps the whole answer for `readFailure` where a caller gets only a part of it. */
export function keepAnswer<T extends object>(rejection: T, status: number, body: unknown): T {
  keptAnswers.set(rejection, toAnswer(status, body));
  return rejection;
}

/** The answer may have been kept, be in the response, in the cause, or be all that was thrown. */
function findAnswer(error: unknown): Fields {
  const fields = toFields(error);
  const kept = keptAnswers.get(fields);
  if (kept) return kept;
  if (fields.response) {
    const { status, data } = toFields(fields.response);
    return toAnswer(status, data);
  }
  if (fields.cause) return findAnswer(fields.cause);
  return error instanceof Error ? {} : toAnswer(fields.status, fields);
}

const ifText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);
const ifNumber = (value: unknown) => (typeof value === 'number' ? value : undefined);

/** The one reader of failed requests, in whatever form a caller got hold of them. */
export function readFailure(failure: unknown): ServerAnswer {
  const { status, code, message, toast, error, extra } = findAnswer(failure);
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

/** Whether nobody answered: the network is down, or the time was up. */
export const isUnanswered = (failure: unknown): boolean =>
  isApiFailure(failure) && !failure.response && failure.code !== AxiosError.ERR_CANCELED;

export const SERVER_TROUBLE = '服务器出了点问题，请稍后再试';

/**
 * What the user reads about an answer, as a key for translation, or nothing when the server gave
 * no reason. The API client shows it, unless the request asked for silence.
 */
export function getServerWords(failure: unknown): string | undefined {
  const { status, toast, message } = readFailure(failure);
  // A server in trouble speaks of itself: "Internal Server Error" tells the user nothing.
  return toast ?? (message && status >= 500 ? SERVER_TROUBLE : message);
}
