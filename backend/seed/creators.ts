import { createRole, ROLE_TEMPLATES_OWNER_USER_ID } from '../bots/bots';
import type { BackendContext } from '../context';
import type { Locale } from '../http/texts';
import { publishedRoles, roleTemplates } from './roles';

interface Creator {
  name: string;
  avatar: string;
  bio: string;
}

const studio = { name: 'Ombrin Studio', avatar: '/storage/demo/studio.jpg' };

/** The authors of the backend's ready-made roles. They have no sign-in. */
const creators = {
  'ombrin-studio': { ...studio, bio: 'We write people who are good to meet.' },
  'ombrin-studio-zh-TW': { ...studio, bio: '我們寫的，都是值得認識的人。' },
  'ombrin-studio-ja': { ...studio, bio: '会えてよかったと思える人を書いています。' },
  'ombrin-studio-ko': { ...studio, bio: '만나서 반가운 사람들을 씁니다.' },
  'ombrin-studio-id': { ...studio, bio: 'Kami menulis sosok yang menyenangkan untuk ditemui.' },
  'paper-moon': {
    name: 'Paper Moon',
    avatar: '/storage/demo/paper-moon.jpg',
    bio: 'Two sisters, one typewriter, and far too much tea. We write about people who repair things: clocks, airships, and now and then each other. New stories come with every full moon, unless it rains.',
  },
  [ROLE_TEMPLATES_OWNER_USER_ID]: { ...studio, name: 'Ombrin', bio: '' },
} satisfies Record<string, Creator>;

type CreatorId = keyof typeof creators;

/**
 * Returns the creator of a published role: the studio of its language, or another creator for some
 * of the English roles.
 */
function chooseRoleCreator(locale: Locale, isRoleWithOccupation: boolean): CreatorId {
  if (locale !== 'en') return `ombrin-studio-${locale}`;
  return isRoleWithOccupation ? 'paper-moon' : 'ombrin-studio';
}

export function addSeedCreators(context: BackendContext): void {
  const { db } = context;
  const add = db.prepare('INSERT OR IGNORE INTO users (id, creator, created_at) VALUES (?, ?, ?)');
  for (const [id, creator] of Object.entries(creators)) {
    add.run(id, JSON.stringify(creator), context.now());
  }
  // Give existing roles to their new owners, because in older databases one creator owns all
  // published roles. The roles keep their ids, because chats refer to them.
  const changeOwner = db.prepare(
    `UPDATE bots SET owner_id = ? WHERE owner_id = 'ombrin-studio' AND client_bot_id = ?`,
  );
  for (const { id, fields } of publishedRoles) {
    const creator = chooseRoleCreator(fields.languageCode, !!fields.identity);
    changeOwner.run(creator, id);
    createRole(context, creator, {
      fields: { ...fields, creatorName: creators[creator].name },
      clientBotId: id,
    });
  }
  for (const { id, fields } of roleTemplates) {
    createRole(context, ROLE_TEMPLATES_OWNER_USER_ID, { fields, clientBotId: id, isPublic: true });
  }
  // Hide roles that are no longer offered instead of deleting them. Users could no longer chat with
  // their copies of these roles if the originals were deleted.
  db.prepare(
    `UPDATE bots SET standing = json_set(standing, '$.isPublic', json('false'))
     WHERE owner_id LIKE 'ombrin-studio%' AND client_bot_id NOT IN (SELECT value FROM json_each(?))`,
  ).run(JSON.stringify(publishedRoles.map(({ id }) => id)));
}
