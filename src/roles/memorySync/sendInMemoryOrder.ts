import { sendInOrderPerRecord } from '@/core/events';

/**
 * Sends changes of a role's memories after all earlier changes. Otherwise, an older text could
 * replace a newer one, or an upload could create a memory again that the user has deleted.
 *
 * `send` must read the memories itself, because they may change before it is called. Rejects with
 * `AbortedError` if the session ends.
 */
export const sendInMemoryOrder = <Result>(
  roleId: string,
  send: () => Promise<Result>,
): Promise<Result> => sendInOrderPerRecord(`memories ${roleId}`, send);
