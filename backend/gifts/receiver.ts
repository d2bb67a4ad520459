import { z } from 'zod';
import { botNotFound, requireOwnBot } from '../bots/bots';
import type { BotRow } from '../bots/bots';
import { requireConversation } from '../chat/conversations';
import type { Context } from '../context';

/** Identifies the role that receives a gift, and the chat with that role. */
export const receiverShape = z.object({ botId: z.string(), cid: z.string() });

export function requireReceiver(
  context: Context,
  userId: string,
  { botId, cid }: z.infer<typeof receiverShape>,
): BotRow {
  const bot = requireOwnBot(context, userId, botId);
  if (requireConversation(context, userId, cid).bot_id !== bot.id) throw botNotFound();
  return bot;
}
