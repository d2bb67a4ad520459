import { randomUUID } from 'node:crypto';
import type { BotRecord } from '@/roles/contacts';
import type { BackendContext } from '../context';
import { addServerOrigin, stripServerOrigin } from '../files/fileUrls';
import { ApiError } from '../http/errors';
import { hasRoleProfileFields, removePrivateFields } from './botRecord';
import type { RoleFields } from './botRecord';

export interface RoleRow {
  id: string;
  owner_id: string;
  client_bot_id: string | null;
  template_id: string | null;
  record: string;
  version: number;
  /** 1 if all users may copy this role to chat with it, 0 if only the owner may use it. */
  is_public: number;
  /** JSON with the role's moderation status and restrictions. Normal roles have an empty object. */
  standing: string;
  chat_rounds: number;
  deleted: number;
  created_at: number;
  /** Time at which the owner pinned the chat with this role. Null if the chat is not pinned. */
  pinned_at: number | null;
}

/**
 * The moderation status of a role. This server never changes these values: they come only from
 * tests and from the seed data.
 */
interface RoleModerationStatus {
  reviewStatus?: string;
  viewerStatus?: string;
  isPublic?: boolean;
  canEdit?: boolean;
}

interface NewRole {
  fields: RoleFields & { tags?: string[]; isPopular?: boolean };
  clientBotId?: string;
  templateId?: string;
  createdAt?: number;
  /**
   * Whether other users can find the role. By default, this is true for roles from the professional
   * editor that are not copies of another role.
   */
  isPublic?: boolean;
}

/** The id of the built-in user who owns all templates (ready-made roles). */
export const ROLE_TEMPLATES_OWNER_USER_ID = 'ombrin';

export const createRoleNotFoundError = () => new ApiError(404, 'BotNotFound', { code: 1009 });

export const findRole = ({ db }: BackendContext, id: string) =>
  db.prepare('SELECT * FROM bots WHERE id = ?').get(id) as RoleRow | undefined;

/**
 * Creates a role with its conversation. If the owner already has a role with this client id, that
 * role is updated instead: the app repeats requests whose response was lost.
 */
export function createRole(context: BackendContext, ownerId: string, bot: NewRole): RoleRow {
  const { db } = context;
  const existingBot = db
    .prepare('SELECT * FROM bots WHERE owner_id = ? AND client_bot_id = ? AND deleted = 0')
    .get(ownerId, bot.clientBotId ?? null) as RoleRow | undefined;
  const record = JSON.stringify(bot.fields);
  // By default, roles from the editor's professional mode are public, unless they are copies of
  // another role.
  const isPublished = bot.fields.creationMode === 'PROFESSIONAL' && !bot.templateId;
  const isPublic = Number(bot.isPublic ?? isPublished);
  if (existingBot)
    return existingBot.record === record
      ? existingBot
      : replaceRoleFields(context, existingBot, record, isPublic);

  // Shared links contain the bytes of the role's id, so the id must be hexadecimal, without
  // hyphens.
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
  return findRole(context, id) as RoleRow;
}

function replaceRoleFields(
  context: BackendContext,
  bot: RoleRow,
  record: string,
  isPublic: number,
): RoleRow {
  context.db
    .prepare('UPDATE bots SET record = ?, is_public = ?, version = version + 1 WHERE id = ?')
    .run(record, isPublic, bot.id);
  return findRole(context, bot.id) as RoleRow;
}

/**
 * Returns the user's own role with this id. Throws a 410 error if the role was deleted, or a 404
 * error if the role does not exist or belongs to another user.
 */
export function getOwnedRoleOrThrow(context: BackendContext, userId: string, id: string): RoleRow {
  const bot = findRole(context, id);
  if (bot?.owner_id !== userId) throw createRoleNotFoundError();
  if (bot.deleted) throw new ApiError(410, 'BotDeleted');
  return bot;
}

export function updateRole(context: BackendContext, bot: RoleRow, fields: RoleFields): RoleRow {
  context.db
    .prepare('UPDATE bots SET record = json_patch(record, ?), version = version + ? WHERE id = ?')
    .run(JSON.stringify(fields), Number(hasRoleProfileFields(fields)), bot.id);
  return findRole(context, bot.id) as RoleRow;
}

/**
 * Marks a role as deleted. Its conversation stays, but the model's memory of that conversation is
 * deleted.
 */
export function deleteRole({ db, model }: BackendContext, { id }: RoleRow): void {
  db.prepare('UPDATE bots SET deleted = 1 WHERE id = ?').run(id);
  const chats = db.prepare('SELECT cid FROM conversations WHERE bot_id = ?').all(id);
  for (const { cid } of chats as { cid: string }[]) model.deleteHistory?.(cid);
}

/** Converts a role to the format that the app reads. Only the owner gets the private fields. */
export function formatRoleForApp(origin: string, bot: RoleRow, viewerId: string): BotRecord {
  const isOwner = bot.owner_id === viewerId;
  const storedFields = JSON.parse(bot.record) as RoleFields;
  const fields = isOwner ? storedFields : removePrivateFields(storedFields);
  const { canEdit = true, ...standing } = JSON.parse(bot.standing) as RoleModerationStatus;
  const record: BotRecord = {
    ...fields,
    avatar: addServerOrigin(origin, fields.avatar),
    backgroundImages: fields.backgroundImages?.map((image) => addServerOrigin(origin, image)),
    id: bot.id,
    clientBotId: isOwner ? (bot.client_bot_id ?? undefined) : undefined,
    templateId: bot.template_id ?? undefined,
    deleted: bot.deleted === 1,
    reviewStatus: 'ACTIVE',
    canChat: true,
    canEdit: isOwner && canEdit,
    settingVersion: String(bot.version),
  };
  if (isOwner) record.pinnedAt = bot.pinned_at;
  if (bot.is_public && bot.owner_id !== ROLE_TEMPLATES_OWNER_USER_ID) {
    record.roleType = 'CREATOR';
    record.isPublic = true;
    record.creatorUid = bot.owner_id;
    record.chatRoundCount = bot.chat_rounds;
  }
  return { ...record, ...standing };
}

/** Removes this server's origin from the addresses of images before they are stored. */
export function stripServerOriginFromImageUrls(origin: string, fields: RoleFields): RoleFields {
  const storedFields = { ...fields };
  const { avatar, backgroundImages } = fields;
  if (avatar) storedFields.avatar = stripServerOrigin(origin, avatar);
  if (backgroundImages) {
    storedFields.backgroundImages = backgroundImages.map((image) =>
      stripServerOrigin(origin, image),
    );
  }
  return storedFields;
}
