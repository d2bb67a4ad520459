import type { Context } from '../context';
import { NAMES_FILE } from '../database/migrations';

interface Column {
  tableName: string;
  name: string;
}

const FILE_NAME = /[0-9a-f]{32}\.[a-z0-9]+/g;

/**
 * Compares only file names: the folders in addresses differ, and the names are random and unique.
 */
const toFileName = (key: string): string => key.slice(key.lastIndexOf('/') + 1);

/** Returns those of the files that any record refers to, such as a message, a role or a profile. */
export function findNamed({ db }: Context, keys: readonly string[]): Set<string> {
  const wanted = new Map(keys.map((key) => [toFileName(key), key]));
  const named = new Set<string>();
  const columns = db
    .prepare(
      `SELECT tables.name AS tableName, columns.name
       FROM sqlite_schema AS tables JOIN pragma_table_info(tables.name) AS columns
       WHERE tables.type = 'table' AND tables.name <> 'files' AND columns.type = 'TEXT'
         -- Ids and types never contain names of files, so skip them.
         AND columns.name NOT LIKE '%id' AND columns.name NOT LIKE '%type'`,
    )
    .all() as Column[];
  for (const { tableName, name } of columns) {
    const texts = db
      .prepare(`SELECT "${name}" FROM "${tableName}" WHERE "${name}" ${NAMES_FILE}`)
      .pluck();
    for (const text of texts.iterate() as Iterable<string>) {
      for (const [fileName] of text.matchAll(FILE_NAME)) {
        const key = wanted.get(fileName);
        if (key) named.add(key);
      }
      if (named.size === keys.length) return named;
    }
  }
  return named;
}

export const isNamed = (context: Context, key: string): boolean =>
  findNamed(context, [key]).size > 0;
