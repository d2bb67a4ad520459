import { createBot } from '../bots/bots';
import type { Context } from '../context';
import { publishedRoles } from './roles';

const studioId = 'ombrin-studio';

/** The creator who was here first; nobody can sign in as this user. */
export function addFirstCreator(context: Context): void {
  const creator = {
    name: 'Ombrin Studio',
    avatar: '/storage/demo/studio.jpg',
    bio: 'We write people who are good to meet.',
  };
  context.db
    .prepare('INSERT OR IGNORE INTO users (id, creator, created_at) VALUES (?, ?, ?)')
    .run(studioId, JSON.stringify(creator), context.now());
  // Those that are there already stay as they are.
  publishedRoles.forEach(({ id, fields }) =>
    createBot(context, studioId, { fields, clientBotId: id }),
  );
}
