import type { BackendContext } from '../context';
import { UPLOADED_FILE_GLOB_SQL } from '../database/migrations';

interface TextColumn {
  tableName: string;
  name: string;
}

const FILE_NAME_PATTERN = /[0-9a-f]{32}\.[a-z0-9]+/g;

/**
 * Returns the file name without the folder. File names are random, so the name alone identifies a
 * file in stored texts.
 */
const getFileName = (key: string): string => key.slice(key.lastIndexOf('/') + 1);

/**
 * Returns the part of `keys` whose files are still in use, for example in a message, role or
 * profile.
 */
export function findReferencedFileKeys(
  { db }: BackendContext,
  keys: readonly string[],
): Set<string> {
  const keysByFileName = new Map(keys.map((key) => [getFileName(key), key]));
  const referencedKeys = new Set<string>();
  const columns = db
    .prepare(
      `SELECT tables.name AS tableName, columns.name
       FROM sqlite_schema AS tables JOIN pragma_table_info(tables.name) AS columns
       WHERE tables.type = 'table' AND tables.name <> 'files' AND columns.type = 'TEXT'
         -- Ids and types never contain names of files, so skip them.
         AND columns.name NOT LIKE '%id' AND columns.name NOT LIKE '%type'`,
    )
    .all() as TextColumn[];
  for (const { tableName, name } of columns) {
    const texts = db
      .prepare(`SELECT "${name}" FROM "${tableName}" WHERE "${name}" ${UPLOADED_FILE_GLOB_SQL}`)
      .pluck();
    for (const text of texts.iterate() as Iterable<string>) {
      for (const [fileName] of text.matchAll(FILE_NAME_PATTERN)) {
        const key = keysByFileName.get(fileName);
        if (key) referencedKeys.add(key);
      }
      if (referencedKeys.size === keys.length) return referencedKeys;
    }
  }
  return referencedKeys;
}

export const isFileReferenced = (context: BackendContext, key: string): boolean =>
  findReferencedFileKeys(context, [key]).size > 0;
