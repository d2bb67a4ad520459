import { rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Context } from '../context';
import { isNamed } from './isNamed';

/** Deletes a file of the user unless a record still refers to it. */
export function deleteUnnamedFile(context: Context, userId: string, key: string): void {
  if (isNamed(context, key)) return;
  const { changes } = context.db
    .prepare('DELETE FROM files WHERE key = ? AND user_id = ?')
    .run(key, userId);
  if (changes > 0) rmSync(join(context.filesDir, key), { force: true });
}
