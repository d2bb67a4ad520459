import { z } from 'zod';
import { botNotFound, requireOwnedBot } from '../bots/bots';
import type { BotRow } from '../bots/bots';
import { requireConversation } from '../chat/conversations';
import type { BackendContext } from '../context';

/** Identifies the role that receives a gift, and the chat with that role. */
export const recipientSchema = z.object({ botId: z.string(), cid: z.string() });

export function requireRecipient(
  context: BackendContext,
  userId: string,
  { botId, cid }: z.infer<typeof recipientSchema>,
): BotRow {
  const bot = requireOwnedBot(context, userId, botId);
  if (requireConversation(context, userId, cid).bot_id !== bot.id) throw botNotFound();
  return bot;
}
