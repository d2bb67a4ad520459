/*
 * Manages each user's sticker collection and serves it to the app. Uploaded images and store
 * categories share the table `stickers`: a null `source` marks an upload, and 'official' marks a
 * category. Rows hold image paths without the server's origin, which is added when a response is
 * built. Uploading needs a file that the user already owns, and deleting an uploaded sticker
 * passes its file on to `deleteUnusedFile`.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { checkText } from '../ai/moderation';
import type { BackendContext } from '../context';
import { addServerOrigin } from '../files/fileUrls';
import { deleteUnusedFile } from '../files/deleteUnusedFile';
import { ApiError, notFound } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { stickerCategories } from './catalogue';

/**
 * Limits uploads only. Store categories have their own `source` and do not count.
 */
const MAX_CUSTOM_STICKERS = 100;

const stickerIdSchema = z.object({ id: z.string() });
const stickerUploadSchema = z.object({ key: z.string(), name: z.string().min(1).max(100) });

interface StickerRow {
  id: string;
  name: string;
  image: string;
  source: string | null;
}

/** Adds a category from the sticker store to a user's collection. */
export function addStickerCategory(
  { db, now }: BackendContext,
  userId: string,
  categoryId: string,
): void {
  // An unknown category fails here, before anything is written.
  const category = stickerCategories.find(({ id }) => id === categoryId);
  if (!category) throw notFound('StickerCategoryNotFound');
  // One row stands for the whole category: "mochi" is stored with the path of its cover. OR IGNORE
  // keeps the existing row, with its old date, if the insert would break a unique constraint.
  db.prepare(
    `INSERT OR IGNORE INTO stickers (id, user_id, name, image, source, created_at)
     VALUES (?, ?, ?, ?, 'official', ?)`,
  ).run(category.id, userId, category.name, `/storage/demo/${category.cover}`, now());
}

export const createStickerRoutes = (context: BackendContext): Route[] => {
  const { db, now } = context;
  // `condition` becomes part of the SQL text, so pass only fixed strings, as the callers below do.
  // The user id is bound separately.
  const countStickers = (userId: string, condition: string) =>
    db
      .prepare(`SELECT count(*) FROM stickers WHERE user_id = ? AND ${condition}`)
      .pluck()
      .get(userId) as number;

  return [
    createAuthenticatedRoute('GET', '/v1/emoji/list', ({ userId, origin }) => {
      const rows = db
        .prepare(
          `SELECT id, name, image, source FROM stickers WHERE user_id = ? ORDER BY created_at DESC`,
        )
        .all(userId) as StickerRow[];
      // A null `source` becomes undefined, so JSON leaves the field out for uploads.
      return rows.map(({ image, source, ...sticker }) => ({
        ...sticker,
        image: addServerOrigin(origin, image),
        source: source ?? undefined,
      }));
    }),
    createAuthenticatedRoute('POST', '/v1/emoji/upload', ({ userId, origin, body }) => {
      const { key, name } = body(stickerUploadSchema);
      if (!db.prepare('SELECT 1 FROM files WHERE key = ? AND user_id = ?').get(key, userId)) {
        throw notFound('FileNotFound');
      }
      const image = `/storage/${key}`;
      // Use the existing sticker if this image already has one, because the app repeats requests
      // whose response was lost.
      const knownId = db
        .prepare('SELECT id FROM stickers WHERE user_id = ? AND image = ?')
        .pluck()
        .get(userId, image) as string | undefined;
      // With 100 uploads, a new image is refused, but a repeated one still passes because it adds
      // no sticker.
      if (!knownId && countStickers(userId, 'source IS NULL') >= MAX_CUSTOM_STICKERS)
        throw new ApiError(400, 'TooManyStickers');
      // Keeping the known id lets the insert replace the old row. The new name and time win, so
      // the sticker moves to the top of the list.
      const sticker = { id: knownId ?? randomUUID(), name, image };
      db.prepare(
        'INSERT OR REPLACE INTO stickers (id, user_id, name, image, created_at) VALUES (?, ?, ?, ?, ?)',
      ).run(sticker.id, userId, name, image, now());
      return { ...sticker, image: addServerOrigin(origin, image) };
    }),
    createAuthenticatedRoute('POST', '/v1/emoji/delete', ({ userId, body }) => {
      // The user id in the condition protects other users' stickers. If no row matches, `image` is
      // undefined and no file is touched.
      const image = db
        .prepare('DELETE FROM stickers WHERE id = ? AND user_id = ? RETURNING image')
        .pluck()
        .get(body(stickerIdSchema).id, userId) as string | undefined;
      // Turns the stored path back into the file's key: "/storage/abc" becomes "abc". The row is
      // already gone at this point.
      if (image) deleteUnusedFile(context, userId, image.replace('/storage/', ''));
    }),
    createAuthenticatedRoute('POST', '/v1/emoji/upload_official_emoji', ({ userId, body }) =>
      addStickerCategory(context, userId, body(stickerIdSchema).id),
    ),
    createAuthenticatedRoute('POST', '/v1/emoji/check/image', () => ({ success: true })),
    createAuthenticatedRoute('POST', '/v1/emoji/check/text', ({ body }) => ({
      isApproved: checkText(body(z.object({ text: z.string() })).text).isApproved,
    })),
    createAuthenticatedRoute('GET', '/v1/emoji/entitlement', ({ userId }) => ({
      currentCustomEmojis: countStickers(userId, 'source IS NULL'),
      maxCustomEmojis: MAX_CUSTOM_STICKERS,
      currentOfficialEmojis: countStickers(userId, "source = 'official'"),
      maxOfficialEmojis: 20,
    })),
  ];
};
