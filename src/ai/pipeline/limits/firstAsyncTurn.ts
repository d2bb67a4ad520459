import { getCountRecord, saveActionRateLimitRecord } from './dailyRecord';

/*
 * An "async turn" is a reply in which the model also writes thoughts, such as new memories.
 */

/** Whether the role has not written any thoughts today. */
export const isFirstAsyncTurnToday = (contactId: string): boolean =>
  getCountRecord(contactId).isFirstTurnToday;

export const markFirstAsyncTurnDone = (contactId: string): void =>
  saveActionRateLimitRecord(contactId, { ...getCountRecord(contactId), isFirstTurnToday: false });
