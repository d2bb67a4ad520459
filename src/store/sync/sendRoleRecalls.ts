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

/**
 * Matches texts such as "Message already recalled", but not "Message cannot be recalled", which is a
 * real failure.
 */
const ALREADY_RECALLED_PATTERN = /already|(?<!\bbe )recalled|已撤回|已收回|重复/i;

/**
 * Whether the server has refused to recall a message because the message is already recalled. Reads
 * the text of the error, because the server has no error code for this case.
 */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = getServerError(error);
  return status === 400 && ALREADY_RECALLED_PATTERN.test(message ?? toast);
}

export interface RoleRecallResult {
  /** The ids of all messages that a role has recalled on this device. */
  roleRecalledMessageIds: ReadonlySet<string>;
  /** The ids of those messages whose recall has also reached the server. */
  recalledMessageIds: ReadonlySet<string>;
}

/**
 * Sends the recalls of `messages` to the server. Skips messages that no role has recalled, and
 * messages whose upload has failed according to `results`, because the server does not have them.
 * Never rejects.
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

/**
 * Whether a role has recalled the message on this device, but the server has not confirmed the
 * recall. Both sets of ids come from the result of `finalizeRoleRecalledMessageSync`.
 */
export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
