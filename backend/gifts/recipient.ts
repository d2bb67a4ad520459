import { z } from 'zod';
import { botNotFound, getOwnedBotOrThrow } from '../bots/bots';
import type { BotRow } from '../bots/bots';
import { getConversationOrThrow } from '../chat/conversations';
import type { BackendContext } from '../context';

export const recipientRoleAndChatSchema = z.object({ botId: z.string(), cid: z.string() });

export function getRecipientRoleOrThrow(
  context: BackendContext,
  userId: string,
  { botId, cid }: z.infer<typeof recipientRoleAndChatSchema>,
): BotRow {
  const bot = getOwnedBotOrThrow(context, userId, botId);
  if (getConversationOrThrow(context, userId, cid).bot_id !== bot.id) throw botNotFound();
  return bot;
}
