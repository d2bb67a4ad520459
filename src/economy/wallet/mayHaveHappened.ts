import { readFailure } from '@/core/api';

/** Whether the server may have done what was asked, although no good answer came back. */
export function mayHaveHappened(failure: unknown): boolean {
  const { status } = readFailure(failure);
  return status < 400 || status >= 500;
}
