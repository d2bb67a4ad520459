import { createHash, randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { BackendContext } from '../context';
import { badRequest, notFound } from '../http/errors';
import { FileResponse } from '../http/route';
import { findReferencedFileKeys } from './findReferencedFileKeys';

/**
 * The allowed file extensions for each kind of upload, with the content types that an upload may
 * have. When the backend returns a file, it uses the first content type.
 */
const fileTypesByUploadKind = {
  IMAGE: {
    jpg: ['image/jpeg'],
    png: ['image/png'],
    webp: ['image/webp'],
    gif: ['image/gif'],
    heic: ['image/heic', 'image/heif'],
  },
  MEDIA: {
    mp3: ['audio/mpeg', 'audio/mp3'],
    m4a: ['audio/mp4', 'audio/x-m4a', 'audio/m4a', 'audio/mp4a-latm'],
    aac: ['audio/aac'],
    wav: ['audio/wav', 'audio/x-wav'],
    flac: ['audio/flac', 'audio/x-flac'],
    ogg: ['audio/ogg', 'application/ogg'],
    opus: ['audio/opus'],
    amr: ['audio/amr'],
    '3gp': ['audio/3gpp'],
    aiff: ['audio/aiff', 'audio/x-aiff'],
    weba: ['audio/webm'],
    mka: ['audio/matroska', 'audio/x-matroska', 'application/x-matroska'],
    mp4: ['video/mp4', 'video/x-m4v'],
    mov: ['video/quicktime'],
    mkv: ['video/matroska', 'video/x-matroska', 'video/mkv'],
    avi: ['video/x-msvideo'],
    flv: ['video/x-flv'],
    webm: ['video/webm'],
    ts: ['video/mp2t'],
    mpg: ['video/mpeg'],
    ogv: ['video/ogg'],
  },
  OTHER: { json: ['application/json'] },
} satisfies Record<string, Record<string, string[]>>;

export type UploadKind = keyof typeof fileTypesByUploadKind;

const listAllowedFileTypes = (kind: UploadKind): [ending: string, types: string[]][] =>
  Object.entries(fileTypesByUploadKind[kind]);

const contentTypesByExtension = new Map(
  Object.values(fileTypesByUploadKind).flatMap((extensions: Record<string, string[]>) =>
    Object.entries(extensions).map(([extension, types]) => [extension, types[0]]),
  ),
);

/**
 * The first bytes of image files, by type. The app declares all images as JPEG, so only the bytes
 * show the real type. A GIF that is served as JPEG would not be animated.
 */
const imageSignatures: [type: string, beginning: RegExp][] = [
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/png', /^\x89PNG/],
  ['image/gif', /^GIF8/],
  ['image/webp', /^RIFF....WEBP/s],
  ['image/heic', /^....ftyp(hei|hev|mif1|msf1)/s],
];

const detectImageType = (content: Buffer): string | undefined => {
  const firstBytes = content.toString('latin1', 0, 16);
  return imageSignatures.find(([, pattern]) => pattern.test(firstBytes))?.[0];
};

/** Folders with files that are part of the backend, by the folder name in the URLs of the files. */
const builtInFolders = new Map([
  ['demo', join(__dirname, '..', 'seed', 'pictures')],
  ['roles', join(__dirname, '..', 'seed', 'pictures', 'roles')],
  ['voices', join(__dirname, '..', 'seed', 'voices')],
]);

export function storeFile(
  { db, filesDir }: BackendContext,
  userId: string,
  kind: UploadKind,
  file: { name?: string; type: string; content: Buffer },
) {
  const declaredType = file.type.split(';')[0]?.toLowerCase() ?? '';
  const type = (kind === 'IMAGE' && detectImageType(file.content)) || declaredType;
  const [extension] = listAllowedFileTypes(kind).find(([, types]) => types.includes(type)) ?? [];
  if (!extension) throw badRequest('FileTypeNotAllowed');
  // Anyone who knows a key can read the file, so keys must not be guessable.
  const key = `${kind.toLowerCase()}/${randomBytes(16).toString('hex')}.${extension}`;
  const path = join(filesDir, key);
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, file.content);
  const record = {
    key,
    hash: createHash('sha256').update(file.content).digest('hex'),
    size: file.content.length,
    ext: extension,
  };
  db.prepare('INSERT INTO files (key, user_id, hash, size, name) VALUES (?, ?, ?, ?, ?)').run(
    key,
    userId,
    record.hash,
    record.size,
    file.name ?? '',
  );
  return record;
}

/**
 * Reads a file. To prevent path traversal, accepts only names in the format that this server
 * generates.
 */
export function readStoredFile(
  { filesDir }: BackendContext,
  folder: string,
  name: string,
): FileResponse {
  const isValidName = /^[a-z0-9-]+$/.test(folder) && /^[a-z0-9_-]+\.[a-z0-9]+$/.test(name);
  const path = join(builtInFolders.get(folder) ?? join(filesDir, folder), name);
  if (!isValidName || !existsSync(path)) throw notFound();
  return new FileResponse(readFileSync(path), {
    'content-type':
      contentTypesByExtension.get(name.split('.')[1] ?? '') ?? 'application/octet-stream',
    'cache-control': 'public, max-age=31536000, immutable',
    'x-content-type-options': 'nosniff',
  });
}

/**
 * Deletes an account's data with `deleteRecords`, and then its uploaded files. Keeps files that
 * other users' data still refer to, such as the avatar of a copied role.
 */
export function deleteAccountFiles(
  context: BackendContext,
  userId: string,
  deleteRecords: () => void,
): void {
  const keys = context.db
    .prepare('SELECT key FROM files WHERE user_id = ?')
    .pluck()
    .all(userId) as string[];
  deleteRecords();
  const referencedKeys = findReferencedFileKeys(context, keys);
  keys
    .filter((key) => !referencedKeys.has(key))
    .forEach((key) => rmSync(join(context.filesDir, key), { force: true }));
}
