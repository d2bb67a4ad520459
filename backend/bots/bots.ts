import { randomUUID } from 'node:crypto';
import type { BotRecord } from '@/roles/contacts';
import type { Context } from '../context';
import { publicAddress, storedAddress } from '../files/addresses';
import { ApiError } from '../http/errors';
import { changesPersona, toPublicFields } from './botRecord';
import type { BotFields } from './botRecord';

export interface BotRow {
  id: string;
  owner_id: string;
  client_bot_id: string | null;
  template_id: string | null;
  record: string;
  version: number;
  /** Everybody may chat with a copy of it. */
  is_public: number;
  /** What differs from a role in good standing. */
  standing: string;
  chat_rounds: number;
  deleted: number;
  created_at: number;
  /** When the owner pinned the chat with it. */
  pinned_at: number | null;
}

/** How reviewers and the creator have left a role; only tests change it here. */
interface Standing {
  reviewStatus?: string;
  viewerStatus?: string;
  isPublic?: boolean;
  canEdit?: boolean;
}

interface NewBot {
  fields: BotFields & { tags?: string[]; isPopular?: boolean };
  clientBotId?: string;
  templateId?: string;
  createdAt?: number;
  /** Without it, a role is public when its creator has published it. */
  isPublic?: boolean;
}

/** The app itself, whose roles are ready to be taken but stand in no creator's list. */
export const TEMPLATE_OWNER = 'ombrin';

export const botNotFound = () => new ApiError(404, 'BotNotFound', { code: 1009 });

export const findBot = ({ db }: Context, id: string) =>
  db.prepare('SELECT * FROM bots WHERE id = ?').get(id) as BotRow | undefined;

/**
 * Creates a role with its conversation. Asking again with the same client id gives the same role,
 * as it is told now: the app repeats itself when it never saw the first answer.
 */
export function createBot(context: Context, ownerId: string, bot: NewBot): BotRow {
  const { db } = context;
  const known = db
    .prepare('SELECT * FROM bots WHERE owner_id = ? AND client_bot_id = ? AND deleted = 0')
    .get(ownerId, bot.clientBotId ?? null) as BotRow | undefined;
  const record = JSON.stringify(bot.fields);
  // A role written in the professional editor is published; a copy of another one is not.
  const isPublished = bot.fields.creationMode === 'PROFESSIONAL' && !bot.templateId;
  const isPublic = Number(bot.isPublic ?? isPublished);
  if (known) return known.record === record ? known : rewriteBot(context, known, record, isPublic);

  // Links to a role hold its id as hexadecimal digits, with nothing between them.
  const id = randomUUID().replaceAll('-', '');
  const createdAt = bot.createdAt ?? context.now();
  db.transaction(() => {
    db.prepare(
      `INSERT INTO bots (id, owner_id, client_bot_id, template_id, record, is_public, created_at)
       VALUES (?, ?, ?, ?, ?, ?, ?)`,
    ).run(
      id,
      ownerId,
      bot.clientBotId ?? null,
      bot.templateId ?? null,
      record,
      isPublic,
      createdAt,
    );
    db.prepare(
      'INSERT INTO conversations (cid, user_id, bot_id, created_at) VALUES (?, ?, ?, ?)',
    ).run(randomUUID(), ownerId, id, createdAt);
  })();
  return findBot(context, id) as BotRow;
}

function rewriteBot(context: Context, bot: BotRow, record: string, isPublic: number): BotRow {
  context.db
    .prepare('UPDATE bots SET record = ?, is_public = ?, version = version + 1 WHERE id = ?')
    .run(record, isPublic, bot.id);
  return findBot(context, bot.id) as BotRow;
}

/** The user's own role, or a refusal that tells a deleted one from one that never was. */
export function requireOwnBot(context: Context, userId: string, id: string): BotRow {
  const bot = findBot(context, id);
  if (bot?.owner_id !== userId) throw botNotFound();
  if (bot.deleted) throw new ApiError(410, 'BotDeleted');
  return bot;
}

export function updateBot(context: Context, bot: BotRow, fields: BotFields): BotRow {
  context.db
    .prepare('UPDATE bots SET record = json_patch(record, ?), version = version + ? WHERE id = ?')
    .run(JSON.stringify(fields), Number(changesPersona(fields)), bot.id);
  return findBot(context, bot.id) as BotRow;
}

/** Marks a role as deleted. Its conversation stays, but the model must not answer from it. */
export function deleteBot({ db, model }: Context, { id }: BotRow): void {
  db.prepare('UPDATE bots SET deleted = 1 WHERE id = ?').run(id);
  const chats = db.prepare('SELECT cid FROM conversations WHERE bot_id = ?').all(id);
  for (const { cid } of chats as { cid: string }[]) model.deleteHistory?.(cid);
}

/** A role as the app reads it. */
export function toBotRecord(origin: string, bot: BotRow, viewerId: string): BotRecord {
  const isOwner = bot.owner_id === viewerId;
  const stored = JSON.parse(bot.record) as BotFields;
  const fields = isOwner ? stored : toPublicFields(stored);
  const { canEdit = true, ...standing } = JSON.parse(bot.standing) as Standing;
  return {
    ...fields,
    avatar: publicAddress(origin, fields.avatar),
    backgroundImages: fields.backgroundImages?.map((image) => publicAddress(origin, image)),
    id: bot.id,
    clientBotId: isOwner ? (bot.client_bot_id ?? undefined) : undefined,
    templateId: bot.template_id ?? undefined,
    ...(isOwner && { pinnedAt: bot.pinned_at }),
    deleted: bot.deleted === 1,
    reviewStatus: 'ACTIVE',
    canChat: true,
    canEdit: isOwner && canEdit,
    settingVersion: String(bot.version),
    ...(bot.is_public &&
      bot.owner_id !== TEMPLATE_OWNER && {
        roleType: 'CREATOR',
        isPublic: true,
        creatorUid: bot.owner_id,
        chatRoundCount: bot.chat_rounds,
      }),
    ...standing,
  };
}

/** Pictures of this server are kept without its origin. */
export const toStoredFields = (origin: string, fields: BotFields): BotFields => ({
  ...fields,
  ...(fields.avatar && { avatar: storedAddress(origin, fields.avatar) }),
  ...(fields.backgroundImages && {
    backgroundImages: fields.backgroundImages.map((image) => storedAddress(origin, image)),
  }),
});
