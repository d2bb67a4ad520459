import { getServerError } from '@/core/api';
import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { recallChatApi } from './chatMessagesApi';
import { getRoleRecalledMessageIds } from './roleRecall';
import type { MessageUploadResult } from './serverTypes';

/*
 * Recalls messages on the server that a role has recalled on this device. Such a message is first
 * uploaded with its original content, and then recalled with a second request. This file sends the
 * second request.
 */

const ALREADY_RECALLED_PATTERN = /already|recalled|已撤回|已收回|重复/i;

/**
 * Whether it is pointless to repeat a rejected recall, usually because the message is already
 * recalled. The recall then counts as a success. The server has no error code for this case, so this
 * function searches the text of the error, which can be in English or Chinese. Other texts about
 * recalls match too, such as "cannot be recalled".
 */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = getServerError(error);
  return status === 400 && ALREADY_RECALLED_PATTERN.test(message ?? toast);
}

export interface RoleRecallResult {
  /** The ids of all messages that a role has recalled on this device. */
  roleRecalledMessageIds: ReadonlySet<string>;
  /** The ids of those messages that are now also recalled on the server. */
  recalledMessageIds: ReadonlySet<string>;
}

/**
 * Sends the recalls of all messages that a role has recalled on this device. `results` are the
 * results of uploading the messages: messages whose upload has failed are not recalled. Never
 * rejects. Call `isRoleRecalledSyncRecallFailed` to find out which recalls have failed.
 */
export async function finalizeRoleRecalledMessageSync(
  cid: string,
  messages: LocalMessage[],
  results: MessageUploadResult[],
  { errorLogLabel }: { errorLogLabel?: string } = {},
): Promise<RoleRecallResult> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  const recalledMessageIds = new Set<string>();
  const uploadedIds = results
    .filter(({ status }) => status !== 'failed')
    .map(({ clientMessageId }) => clientMessageId)
    .filter((id) => roleRecalledMessageIds.has(id));

  const sendAndRecord = async (id: string) => {
    const isRecalled = await recallMessageOnServer(cid, id, errorLogLabel);
    if (isRecalled) recalledMessageIds.add(id);
  };
  await Promise.all(uploadedIds.map(sendAndRecord));
  return { roleRecalledMessageIds, recalledMessageIds };
}

/** Resolves to whether the message is now recalled on the server. Never rejects. */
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

/**
 * Whether a role has recalled the message on this device, but the message is not recalled on the
 * server. Pass the two sets that `finalizeRoleRecalledMessageSync` returns.
 */
export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
