import { readFailure } from './failures';

/**
 * Whether the server may have done what was asked, although no good answer came back: the line broke,
 * or what stands before the server has lost its patience.
 */
export function mayHaveHappened(failure: unknown): boolean {
  const { status } = readFailure(failure);
  return status < 400 || status >= 500;
}
