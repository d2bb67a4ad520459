import { randomUUID } from 'node:crypto';
import { createRole } from '../bots/bots';
import { addMemoryToConversation } from '../chat/memories';
import { addMessageToConversation } from '../chat/messages';
import type { BackendContext } from '../context';
import { addToBalance } from '../economy/balance';
import type { Locale } from '../http/texts';
import { giftedStickerCategories } from '../stickers/catalogue';
import { addStickerCategory } from '../stickers/routes';
import { getDefaultRoles } from './roles';
import { firstMemories } from './roles/memories';

const INITIAL_PIRRA_BALANCE = 1000;

/** Gives a new account stickers, some currency and its first roles, each with a greeting. */
export function addWelcomeContent(context: BackendContext, userId: string, locale: Locale): void {
  const now = context.now();
  const roles = getDefaultRoles(locale);
  // Greetings are a second apart, but all within the minute of the sign-up, so that no greeting
  // gets yesterday's date.
  const intervalMs = Math.min(1000, Math.floor((now % 60_000) / roles.length));
  roles.forEach((fields, index) => {
    // The first role gets the newest greeting, because the list of chats is sorted by time.
    const createdAt = now - index * intervalMs;
    const bot = createRole(context, userId, { fields, clientBotId: randomUUID(), createdAt });
    const cid = context.db
      .prepare('SELECT cid FROM conversations WHERE bot_id = ?')
      .pluck()
      .get(bot.id) as string;
    addMessageToConversation(context, cid, {
      clientMessageId: randomUUID(),
      clientMessageTs: createdAt,
      senderId: bot.id,
      senderType: 'BOT',
      content: { type: 'text', content: fields.greeting },
    });
    if (index > 0) return;
    firstMemories[locale].forEach((content, age) =>
      addMemoryToConversation(context, cid, {
        clientMemoryId: randomUUID(),
        memberId: bot.id,
        content,
        clientMemoryTs: createdAt - age,
      }),
    );
  });
  giftedStickerCategories.forEach(({ id }) => addStickerCategory(context, userId, id));
  addToBalance(context, userId, '注册奖励', INITIAL_PIRRA_BALANCE);
}
