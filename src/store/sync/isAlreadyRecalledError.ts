import { getServerError } from '@/core/api';

const ALREADY_RECALLED_PATTERN = /already|recalled|已撤回|已收回|重复/i;

/**
 * Whether the server has refused to recall a message because the message is already recalled. Reads
 * the text of the error, because the server has no error code for this case.
 */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = getServerError(error);
  // Remove "be recalled" from the text, because "Message cannot be recalled" is a real failure.
  const text = (message ?? toast).replace(/\bbe recalled/gi, '');
  return status === 400 && ALREADY_RECALLED_PATTERN.test(text);
}
