import { rmSync } from 'node:fs';
import { join } from 'node:path';
import type { BackendContext } from '../context';
import { isFileReferenced } from './findReferencedFileKeys';

export function deleteUnusedFile(context: BackendContext, userId: string, key: string): void {
  if (isFileReferenced(context, key)) return;
  const { changes } = context.db
    .prepare('DELETE FROM files WHERE key = ? AND user_id = ?')
    .run(key, userId);
  if (changes > 0) rmSync(join(context.filesDir, key), { force: true });
}
