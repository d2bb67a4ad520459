import { rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Context } from '../context';

interface Column {
  tableName: string;
  name: string;
}

/** Whether any record holds the file's name, be it in a message, a role or a profile. */
function isNamed({ db }: Context, key: string): boolean {
  const columns = db
    .prepare(
      `SELECT tables.name AS tableName, columns.name
       FROM sqlite_schema AS tables JOIN pragma_table_info(tables.name) AS columns
       WHERE tables.type = 'table' AND tables.name <> 'files' AND columns.type = 'TEXT'`,
    )
    .all() as Column[];
  // Addresses differ in what stands before the last part, which nobody can guess.
  const fileName = key.slice(key.lastIndexOf('/') + 1);
  return columns.some(({ tableName, name }) =>
    db.prepare(`SELECT 1 FROM "${tableName}" WHERE instr("${name}", ?) LIMIT 1`).get(fileName),
  );
}

/** Deletes a file of the user's once nothing shows or plays it any more. */
export function deleteUnnamedFile(context: Context, userId: string, key: string): void {
  if (isNamed(context, key)) return;
  const { changes } = context.db
    .prepare('DELETE FROM files WHERE key = ? AND user_id = ?')
    .run(key, userId);
  if (changes > 0) rmSync(join(context.filesDir, key), { force: true });
}
