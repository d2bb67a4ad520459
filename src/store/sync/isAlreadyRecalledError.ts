import { getServerError } from '@/core/api';

/**
 * Matches texts such as "Message already recalled", but not "Message cannot be recalled", which is
 * a real failure.
 */
const ALREADY_RECALLED_PATTERN = /already|(?<!\bbe )recalled|已撤回|已收回|重复/i;

/**
 * Whether the server has refused to recall a message because the message is already recalled. Reads
 * the text of the error, because the server has no error code for this case.
 */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = getServerError(error);
  return status === 400 && ALREADY_RECALLED_PATTERN.test(message ?? toast);
}
