import { getServerError } from '@/core/api';
import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { recallChatApi } from './chatMessagesApi';
import { getRoleRecalledMessageIds } from './roleRecall';
import type { UploadResult } from './serverTypes';

/**
 * Matches error texts of the server that say that the message is already recalled, such as "Message
 * already recalled".
 */
const ALREADY_RECALLED_TEXT = /already|recalled|已撤回|已收回|重复/i;

/**
 * Whether the server rejected a recall because the message is already recalled. Treat this as a
 * success. The server has no error code for this case, so this function searches the text of the
 * error, which can be in English or Chinese.
 */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = getServerError(error);
  return status === 400 && ALREADY_RECALLED_TEXT.test(message ?? toast);
}

interface RoleRecallResult {
  /** The ids of all messages that a role has recalled. */
  roleRecalledMessageIds: Set<string>;
  /** The ids of the messages whose recall the server has accepted. */
  recalledMessageIds: Set<string>;
}

/**
 * Recalls messages on the server if a role has recalled them on this device. The messages must be
 * uploaded first: `results` are the results of that upload. Never rejects.
 */
export async function finalizeRoleRecalledMessageSync(
  cid: string,
  messages: LocalMessage[],
  results: UploadResult[],
  { errorLogLabel }: { errorLogLabel?: string } = {},
): Promise<RoleRecallResult> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  const recalledMessageIds = new Set<string>();
  const uploadedIds = results
    .filter(({ status }) => status !== 'failed')
    .map(({ clientMessageId }) => clientMessageId)
    .filter((id) => roleRecalledMessageIds.has(id));

  await Promise.all(
    uploadedIds.map(async (id) => {
      const isRecalled = await sendRecall(cid, id, errorLogLabel);
      if (isRecalled) recalledMessageIds.add(id);
    }),
  );
  return { roleRecalledMessageIds, recalledMessageIds };
}

/** Resolves to whether the message is now recalled on the server. Never rejects. */
async function sendRecall(cid: string, messageId: string, logLabel?: string): Promise<boolean> {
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
 * Whether a role has recalled the message, but the server has not accepted the recall. Pass the two
 * sets that `finalizeRoleRecalledMessageSync` returns.
 */
export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
