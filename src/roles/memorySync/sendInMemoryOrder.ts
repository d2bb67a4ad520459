import { sendInOrderPerRecord } from '@/core/events';

/**
 * Sends changes to a role's memories in order. Otherwise, an old text could replace a newer one, or
 * an upload could recreate a deleted memory.
 *
 * `send` must read the memories itself, because they may change before it is called. Rejects with
 * `AbortedError` if the session ends.
 */
export const sendInMemoryOrder = <Result>(
  roleId: string,
  send: () => Promise<Result>,
): Promise<Result> => sendInOrderPerRecord(`memories ${roleId}`, send);
