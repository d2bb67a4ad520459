import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { recallChatApi } from './chatMessagesApi';
import { isAlreadyRecalledError } from './isAlreadyRecalledError';
import { getRoleRecalledMessageIds } from './roleRecall';
import type { MessageUploadResult } from './serverTypes';

/**
 * Recalls messages on the server that a role has recalled (taken back) on this device. Such a
 * message must first be uploaded with its original content. `uploadResults` are the results of
 * these uploads.
 *
 * Returns the results, with the status "failed" for messages whose recall has failed. Never
 * rejects.
 */
export async function sendRoleRecalls(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
): Promise<MessageUploadResult[]> {
  const { roleRecalledMessageIds, recalledMessageIds } = await finalizeRoleRecalledMessageSync(
    cid,
    messages,
    uploadResults,
    { errorLogLabel: 'SyncService' },
  );
  return uploadResults.map((result) => {
    const hasFailed = isRoleRecalledSyncRecallFailed(
      result.clientMessageId,
      roleRecalledMessageIds,
      recalledMessageIds,
    );
    return hasFailed ? { ...result, status: 'failed' } : result;
  });
}

export interface RoleRecallResult {
  /** The ids of all messages that a role has recalled on this device. */
  roleRecalledMessageIds: ReadonlySet<string>;
  /** The ids of those messages whose recall has also reached the server. */
  recalledMessageIds: ReadonlySet<string>;
}

/**
 * Sends the recalls, and returns which of them have reached the server. Skips messages whose upload
 * has failed, because the server does not have them. Never rejects.
 */
export async function finalizeRoleRecalledMessageSync(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
  { errorLogLabel }: { errorLogLabel?: string } = {},
): Promise<RoleRecallResult> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  const recalledMessageIds = new Set<string>();
  const recallUploadedMessage = async ({ clientMessageId: id, status }: MessageUploadResult) => {
    if (status === 'failed' || !roleRecalledMessageIds.has(id)) return;
    const isRecalled = await recallMessageOnServer(cid, id, errorLogLabel);
    if (isRecalled) recalledMessageIds.add(id);
  };
  await Promise.all(uploadResults.map(recallUploadedMessage));
  return { roleRecalledMessageIds, recalledMessageIds };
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

/** Whether a role has recalled the message, but the recall has not reached the server. */
export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
