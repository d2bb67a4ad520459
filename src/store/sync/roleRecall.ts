import { readFailure } from '@/core/api';
import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import {
  kindsThat,
  roleRecalledMessageActionSchema,
  type LocalMessage,
  type RoleRecalledMessageAction,
} from '@/model';
import type { UploadResult } from './backendMessage';
import { recallChatApi } from './chatMessagesApi';

type RecalledPayload = RoleRecalledMessageAction['originalPayload'];

const RECALLABLE = kindsThat('isRecallableByRole');

/**
 * What a role took back. Its content says so; or the server flags the message, whose content is
 * then still what the role had said.
 */
export function parseRoleRecalledMessageAction(
  message: LocalMessage | null | undefined,
): RoleRecalledMessageAction | null {
  if (!message) return null;
  // The list asks for every message that it draws, and few are recalls.
  const saysSo = message.content.includes('recalled_message');
  const isMarked = message.role === 'assistant' && message.isRecalled;
  if (!saysSo && !isMarked) return null;
  const stored = tryParse(message.content);
  const own = saysSo ? roleRecalledMessageActionSchema.safeParse(stored).data : undefined;
  if (own) return own;

  const payload = isMarked && readPayload(stored);
  if (!payload) return null;
  return {
    type: 'recalled_message',
    source: 'assistant_generated',
    originalType: payload.type,
    originalPayload: payload,
  };
}

function readPayload(stored: unknown): RecalledPayload | null {
  const said = stored as Partial<Record<'type' | 'id' | 'content', unknown>> | null;
  if (typeof said !== 'object' || !said || !RECALLABLE.has(said.type as string)) return null;
  if (said.type === 'text') {
    return { type: 'text', content: typeof said.content === 'string' ? said.content : '' };
  }
  const isWhole = said.type !== 'sticker' || Boolean(said.id);
  return isWhole ? (stored as RecalledPayload) : null;
}

/** What the server gets of a message that a role took back: the message as the role had said it. */
export const getRoleRecalledSyncPayload = (message: LocalMessage): RecalledPayload | null =>
  parseRoleRecalledMessageAction(message)?.originalPayload ?? null;

export const getRoleRecalledMessageIds = (messages: LocalMessage[]): Set<string> =>
  new Set(messages.filter(parseRoleRecalledMessageAction).map(({ id }) => id));

/** The server refuses to recall a message twice; the second time it is what we wanted. */
export function isAlreadyRecalledError(error: unknown): boolean {
  const { status, message, toast = '' } = readFailure(error);
  return status === 400 && /already|recalled|已撤回|已收回|重复/i.test(message ?? toast);
}

/** Recalls on the server what roles took back, once it has been uploaded. */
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
