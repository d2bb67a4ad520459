import { createHash, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Context } from '../context';
import { badRequest, notFound } from '../http/errors';
import { FileReply } from '../http/route';

/** What an upload token may be used for, and the types that its file may have. */
export const uploadKinds = {
  IMAGE: { 'image/jpeg': 'jpg', 'image/png': 'png', 'image/webp': 'webp', 'image/gif': 'gif' },
  MEDIA: {
    'audio/aac': 'aac',
    'audio/wav': 'wav',
    'audio/m4a': 'm4a',
    'audio/mp3': 'mp3',
    'audio/mpeg': 'mp3',
    'audio/mp4': 'm4a',
    'audio/webm': 'weba',
  },
  OTHER: { 'application/json': 'json' },
} as const satisfies Record<string, Record<string, string>>;

export type UploadKind = keyof typeof uploadKinds;

const typesByEnding: Record<string, string> = Object.fromEntries(
  Object.values(uploadKinds).flatMap((types) =>
    Object.entries(types).map(([type, ending]) => [ending, type]),
  ),
);

/** The pictures that come with the backend. */
const demoDir = join(__dirname, '..', 'seed', 'pictures');

export function storeObject(
  { db, filesDir }: Context,
  userId: string,
  kind: UploadKind,
  file: { type: string; content: Buffer },
) {
  const endings: Record<string, string> = uploadKinds[kind];
  const ending = endings[file.type.split(';')[0] ?? ''];
  if (!ending) throw badRequest('FileTypeNotAllowed');
  // Whoever knows a key can read the object, so keys cannot be guessed.
  const key = `${kind.toLowerCase()}/${randomBytes(16).toString('hex')}.${ending}`;
  const path = join(filesDir, key);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, file.content);
  const record = {
    key,
    hash: createHash('sha256').update(file.content).digest('hex'),
    size: file.content.length,
  };
  db.prepare('INSERT INTO files (key, user_id, hash, size) VALUES (?, ?, ?, ?)').run(
    key,
    userId,
    record.hash,
    record.size,
  );
  return record;
}

/** Only names that this server gives can be asked for, so no path leads out of its folders. */
export function readObject({ filesDir }: Context, folder: string, name: string): FileReply {
  const isName = /^[a-z0-9-]+$/.test(folder) && /^[a-z0-9-]+\.[a-z0-9]+$/.test(name);
  const path = folder === 'demo' ? join(demoDir, name) : join(filesDir, folder, name);
  if (!isName || !existsSync(path)) throw notFound();
  return new FileReply(readFileSync(path), {
    'content-type': typesByEnding[name.split('.')[1] ?? ''] ?? 'application/octet-stream',
    'cache-control': 'public, max-age=31536000, immutable',
    'x-content-type-options': 'nosniff',
  });
}

export function deleteFilesOf({ db, filesDir }: Context, userId: string): void {
  const keys = db
    .prepare('SELECT key FROM files WHERE user_id = ?')
    .pluck()
    .all(userId) as string[];
  keys.forEach((key) => rmSync(join(filesDir, key), { force: true }));
}
