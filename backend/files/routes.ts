import { z } from 'zod';
import { createToken, hashSecret } from '../auth/secrets';
import type { BackendContext } from '../context';
import { ApiError, badRequest, notFound } from '../http/errors';
import { createAuthenticatedRoute, createPublicRoute } from '../http/route';
import type { ApiRequest, Route } from '../http/route';
import { readStoredFile, storeFile } from './storedFiles';
import type { UploadKind } from './storedFiles';
import { parseForm } from './parseForm';
import type { FormPart } from './parseForm';

const UPLOAD_TOKEN_TTL_MS = 60 * 60_000;
const MAX_UPLOAD_BYTES = 30 * 1024 * 1024;

export const createFileRoutes = (context: BackendContext): Route[] => [
  createAuthenticatedRoute('GET', '/qiniu/provision', (request) => {
    const { type } = request.fields(z.object({ type: z.enum(['IMAGE', 'MEDIA', 'OTHER']) }));
    const token = createToken();
    context.db
      .prepare(
        'INSERT INTO one_time_tokens (hash, user_id, purpose, expires_at) VALUES (?, ?, ?, ?)',
      )
      .run(
        hashSecret(token),
        request.userId,
        `upload ${type}`,
        context.now() + UPLOAD_TOKEN_TTL_MS,
      );
    return { token };
  }),

  // Public, because the app uploads files without a session. The upload token identifies the user.
  createPublicRoute(
    'POST',
    '/storage/upload',
    (request) => {
      const { file, token } = readUpload(request);
      const permission = context.db
        .prepare(
          `DELETE FROM one_time_tokens
           WHERE hash = ? AND purpose LIKE 'upload %' AND expires_at > ?
           RETURNING user_id AS userId, substr(purpose, 8) AS kind`,
        )
        .get(hashSecret(token), context.now()) as { userId: string; kind: UploadKind } | undefined;
      if (!permission) throw new ApiError(401, 'UploadTokenInvalid');
      const stored = storeFile(context, permission.userId, permission.kind, {
        ...file,
        name: file.fileName,
      });
      return { success: true, file: stored };
    },
    { limit: MAX_UPLOAD_BYTES },
  ),
  createPublicRoute('GET', '/storage/:folder/:name', ({ params }) =>
    readStoredFile(context, params.folder ?? '', params.name ?? ''),
  ),

  createAuthenticatedRoute('POST', '/v1/files/manage/upload', (request) => {
    const { key } = request.body(z.object({ key: z.string() }));
    const { changes } = context.db
      .prepare('UPDATE files SET backup_at = ? WHERE key = ? AND user_id = ?')
      .run(context.now(), key, request.userId);
    if (changes === 0) throw notFound('FileNotFound');
  }),
  createAuthenticatedRoute('GET', '/v1/files/query/paginate', (request) => {
    const backups = context.db
      .prepare(
        `SELECT key, backup_at AS backupAt FROM files
         WHERE user_id = ? AND backup_at IS NOT NULL
         ORDER BY backup_at DESC LIMIT 20`,
      )
      .all(request.userId) as { key: string; backupAt: number }[];
    return {
      files: backups.map(({ key, backupAt }) => ({
        url: `${request.origin}/storage/${key}`,
        createdAt: new Date(backupAt).toISOString(),
      })),
    };
  }),
];

/** Returns the file, and the token that identifies its owner and purpose. */
function readUpload({ headers, rawBody }: ApiRequest): { file: FormPart; token: string } {
  const form = parseForm(headers['content-type'] ?? '', rawBody);
  const [file, token] = [form.get('file'), form.get('token')];
  if (file?.fileName === undefined || !token) throw badRequest('InvalidForm');
  return { file, token: token.content.toString('utf8') };
}
