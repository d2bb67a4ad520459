import type { Context } from '../context';

interface Column {
  tableName: string;
  name: string;
}

/** Whether any record holds the file's name, be it in a message, a role or a profile. */
export function isNamed({ db }: Context, key: string): boolean {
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
