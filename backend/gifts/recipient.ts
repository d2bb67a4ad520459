/*
 * Resolves the `botId` and `cid` of a gift request to a role that the user owns.
 */
import { z } from 'zod';
import { createRoleNotFoundError, getOwnedRoleOrThrow } from '../bots/bots';
import type { RoleRow } from '../bots/bots';
import { getConversationOrThrow } from '../chat/conversations';
import type { BackendContext } from '../context';

export const giftRecipientSchema = z.object({ botId: z.string(), cid: z.string() });

export function getRecipientRoleOrThrow(
  context: BackendContext,
  userId: string,
  { botId, cid }: z.infer<typeof giftRecipientSchema>,
): RoleRow {
  const bot = getOwnedRoleOrThrow(context, userId, botId);
  // Both ids may belong to the user and still not match, such as one role with another role's
  // chat.
  if (getConversationOrThrow(context, userId, cid).bot_id !== bot.id)
    throw createRoleNotFoundError();
  return bot;
}
