import { getServerError } from '@/core/api';
import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import {
  getKindsWithProperty,
  roleRecalledMessageActionSchema,
  type LocalMessage,
  type RoleRecalledMessageAction,
} from '@/model';
import { recallChatApi } from './chatMessagesApi';
import type { UploadResult } from './serverTypes';

type RecalledPayload = RoleRecalledMessageAction['originalPayload'];

const RECALLABLE_TYPES = getKindsWithProperty('isRecallableByRole');

/**
 * Returns the recall if a role has recalled the message, otherwise null. On the device, a recall
 * replaces the content of the message. The server keeps the content and marks the message as
 * recalled.
 */
export function parseRoleRecalledMessageAction(
  message: LocalMessage | null | undefined,
): RoleRecalledMessageAction | null {
  if (!message) return null;
  // This function runs for every message on the screen, so avoid parsing messages that cannot be
  // recalls.
  const mayContainRecall = message.content.includes('recalled_message');
  const isFlagged = message.role === 'assistant' && message.isRecalled;
  if (!mayContainRecall && !isFlagged) return null;
  const content = tryParse(message.content);
  const recall = mayContainRecall
    ? roleRecalledMessageActionSchema.safeParse(content).data
    : undefined;
  if (recall) return recall;

  const payload = isFlagged ? readOriginalPayload(content) : null;
  if (!payload) return null;
  return {
    type: 'recalled_message',
    source: 'assistant_generated',
    originalType: payload.type,
    originalPayload: payload,
  };
}

function readOriginalPayload(content: unknown): RecalledPayload | null {
  const action = content as Partial<Record<'type' | 'id' | 'content', unknown>> | null;
  if (typeof action !== 'object' || !action) return null;
  if (!RECALLABLE_TYPES.has(action.type as string)) return null;
  if (action.type === 'text') {
    return { type: 'text', content: typeof action.content === 'string' ? action.content : '' };
  }
  const isComplete = action.type !== 'sticker' || Boolean(action.id);
  return isComplete ? (content as RecalledPayload) : null;
}

/**
 * Returns the original content of a message that a role has recalled, otherwise null. The app
 * uploads this content first, and then sends the recall as a separate request.
 */
export const getRoleRecalledSyncPayload = (message: LocalMessage): RecalledPayload | null =>
  parseRoleRecalledMessageAction(message)?.originalPayload ?? null;

export const getRoleRecalledMessageIds = (messages: LocalMessage[]): Set<string> =>
  new Set(messages.filter(parseRoleRecalledMessageAction).map(({ id }) => id));

/**
 * Whether the server rejected a recall because the message is already recalled. Treat this as a
 * success.
 */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = getServerError(error);
  return status === 400 && /already|recalled|已撤回|已收回|重复/i.test(message ?? toast);
}

/**
 * Sends the recalls by roles to the server. Upload the messages first. Never rejects:
 * `recalledMessageIds` contains only the messages that were recalled successfully.
 */
export async function finalizeRoleRecalledMessageSync(
  cid: string,
  messages: LocalMessage[],
  results: UploadResult[],
  { errorLogLabel }: { errorLogLabel?: string } = {},
): Promise<{ roleRecalledMessageIds: Set<string>; recalledMessageIds: Set<string> }> {
  const roleRecalledMessageIds = getRoleRecalledMessageIds(messages);
  const recalledMessageIds = new Set<string>();
  const uploaded = results.filter(
    ({ clientMessageId, status }) =>
      roleRecalledMessageIds.has(clientMessageId) && status !== 'failed',
  );

  await Promise.all(
    uploaded.map(async ({ clientMessageId }) => {
      try {
        await recallChatApi(cid, clientMessageId, { hideError: true });
      } catch (error) {
        if (!isAlreadyRecalledError(error)) {
          const label = errorLogLabel ? `[${errorLogLabel}] ` : '';
          logger.error(`${label}Failed to recall role message after sync:`, error);
          return;
        }
      }
      recalledMessageIds.add(clientMessageId);
    }),
  );
  return { roleRecalledMessageIds, recalledMessageIds };
}

export const isRoleRecalledSyncRecallFailed = (
  messageId: string,
  roleRecalledMessageIds: ReadonlySet<string>,
  recalledMessageIds: ReadonlySet<string>,
): boolean => roleRecalledMessageIds.has(messageId) && !recalledMessageIds.has(messageId);
