import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { recallChatApi } from './chatMessagesApi';
import { isAlreadyRecalledError } from './isAlreadyRecalledError';
import { getRoleRecalledMessageIds } from './roleRecall';
import type { MessageUploadResult } from './serverTypes';

/*
 * Recalls messages on the server that a role has recalled (taken back) on this device. The server
 * must already have the messages.
 */

/**
 * Resolves to true if the message is now recalled on the server, even if it already was. Never
 * rejects.
 */
export async function recallRoleMessageOnServer(
  cid: string,
  messageId: string,
  logLabel?: string,
): Promise<boolean> {
  try {
    await recallChatApi(cid, messageId, { hideError: true });
    return true;
  } catch (error) {
    if (isAlreadyRecalledError(error)) return true;
    const label = logLabel ? `[${logLabel}] ` : '';
    logger.error(`${label}Failed to recall role message after sync:`, error);
    return false;
  }
}

export interface RoleRecallResult {
  /** The ids of all messages that a role has recalled on this device. */
  roleRecalledMessageIds: ReadonlySet<string>;
  /** The ids from `roleRecalledMessageIds` whose messages are now recalled on the server, too. */
  recalledMessageIds: ReadonlySet<string>;
}

/**
 * Recalls uploaded messages on the server if a role has recalled them on this device. Never
 * rejects.
 */
export async function finalizeRoleRecalledMessageSync(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
  { errorLogLabel }: { errorLogLabel?: string } = {},
): Promise<RoleRecallResult> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  const recalledMessageIds = new Set<string>();
  await Promise.all(
    uploadResults.map(async ({ clientMessageId: id, status }) => {
      const isOnServer = status !== 'failed';
      if (!isOnServer || !roleRecalledMessageIds.has(id)) return;
      const isRecalled = await recallRoleMessageOnServer(cid, id, errorLogLabel);
      if (isRecalled) recalledMessageIds.add(id);
    }),
  );
  return { roleRecalledMessageIds, recalledMessageIds };
}

/** Whether a role has recalled the message, but the recall has not reached the server. */
export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
