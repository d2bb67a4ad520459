import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { recallChatApi } from './chatMessagesApi';
import { isAlreadyRecalledError } from './isAlreadyRecalledError';
import { getRoleRecalledMessageIds } from './roleRecall';
import type { MessageUploadResult } from './serverTypes';

interface RoleRecallOptions {
  errorLogLabel?: string;
}

/**
 * Recalls messages on the server that a role has recalled (taken back) on this device. Call this
 * after uploading `messages`. Never rejects: if a recall fails, the status of the message is
 * "failed".
 */
export function sendRoleRecalls(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
  { errorLogLabel }: RoleRecallOptions,
): Promise<MessageUploadResult[]> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  return Promise.all(
    uploadResults.map(async (result) => {
      // If the upload has failed, the server does not have the message.
      const isUploaded = result.status !== 'failed';
      const needsRecall = isUploaded && roleRecalledMessageIds.has(result.clientMessageId);
      if (!needsRecall) return result;
      const isRecalled = await recallMessageOnServer(cid, result.clientMessageId, errorLogLabel);
      return isRecalled ? result : { ...result, status: 'failed' };
    }),
  );
}

/**
 * Resolves to true if the message is now recalled on the server, even if it already was. Never
 * rejects.
 */
async function recallMessageOnServer(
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

/** Like `sendRoleRecalls`, but returns the ids of the recalled messages. */
export async function finalizeRoleRecalledMessageSync(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
  options: RoleRecallOptions = {},
): Promise<RoleRecallResult> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  const results = await sendRoleRecalls(cid, messages, uploadResults, options);
  const recalledMessageIds = results
    .filter(({ status }) => status !== 'failed')
    .map(({ clientMessageId }) => clientMessageId)
    .filter((id) => roleRecalledMessageIds.has(id));
  return { roleRecalledMessageIds, recalledMessageIds: new Set(recalledMessageIds) };
}

/** Whether a role has recalled the message, but the recall has not reached the server. */
export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
