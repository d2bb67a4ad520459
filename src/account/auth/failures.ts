import { readFailure, SERVER_TROUBLE, tellOnce } from '@/core/api';
import { findFailureWords } from '@/core/api/findFailureWords';
import { i18n } from '@/core/i18n';

export { API_TOAST } from '@/core/api';

/** A failure whose message is written for the user. */
export class ReadableError extends Error {}

function describe(error: unknown): string {
  if (error instanceof ReadableError) return error.message;
  const isAnswered = readFailure(error).status > 0;
  return findFailureWords(error) ?? (isAnswered ? SERVER_TROUBLE : '登录失败，请重试');
}

/** Says why something failed, unless the server has said it already. */
export function tellFailure(error: unknown): void {
  const words = describe(error);
  tellOnce(error, i18n.t(words, { defaultValue: words }));
}

/** Whether the backend itself said no: the same question would get the same answer. */
export const isRefusal = (error: unknown): boolean => {
  const { status } = readFailure(error);
  return status >= 400 && status < 500;
};

const PHONE_TAKEN = 1005;

/** The number that was to be bound belongs to another account. */
export const isPhoneTaken = (error: unknown): boolean => readFailure(error).code === PHONE_TAKEN;
