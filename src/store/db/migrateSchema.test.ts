import { openDatabase, deleteDatabase, type TransactionalDatabase } from '@/platform/database';
import { testDatabaseSettings } from '@/platform/database/testing';
import { migrateSchema, NewerSchemaError } from './migrateSchema';
import { MIGRATIONS } from './migrations';

const NAME = 'migrations.db';
let database: TransactionalDatabase;

beforeEach(async () => {
  database = await openDatabase(NAME);
});
afterEach(async () => {
  testDatabaseSettings.beforeStatement = null;
  await database.close();
  await deleteDatabase(NAME);
});

/** Creates a database with only the first `count` migrations, as an earlier app version did. */
async function makeEarlierFile(count: number): Promise<void> {
  await database.execute(
    'CREATE TABLE __drizzle_migrations (id SERIAL PRIMARY KEY, hash text NOT NULL, created_at numeric)',
  );
  for (const { statements, when } of MIGRATIONS.slice(0, count)) {
    for (const statement of statements) await database.execute(statement);
    await database.run('INSERT INTO __drizzle_migrations (hash, created_at) VALUES (?, ?)', [
      '',
      when,
    ]);
  }
  await database.execute(`
    INSERT INTO messages (id, chat_id, role, content, created_at) VALUES
      ('a', 'chat', 'user', 'hi', 1), ('b', 'chat', 'assistant', '{"type":"gift"}', 2),
      ('c', 'chat', 'user', '{"type":', 3);
    INSERT INTO sync_meta (chat_id, server_cursor) VALUES ('chat', 'cursor');`);
}

const readSchema = () =>
  database.all<{ name: string }>(`SELECT name, sql FROM sqlite_master ORDER BY name`);
const readColumns = async (table: string) =>
  (await database.all<{ name: string }>(`PRAGMA table_info(${table})`)).map(({ name }) => name);

it.each([0, 1, 2, 3, 4, 5])('updates a database that has %i migrations', async (count) => {
  if (count) await makeEarlierFile(count);
  await migrateSchema(database);
  await migrateSchema(database);

  expect(await readColumns('messages')).toEqual([
    'id',
    'chat_id',
    'role',
    'content',
    'created_at',
    'blocked_when_sent',
    'version',
    'sync_status',
    'synced_at',
    'server_message_id',
    'error',
    'show_voice_guide',
  ]);
  expect(await readColumns('sync_meta')).toHaveLength(9);
  const indexes = (await readSchema()).filter(({ name }) => name.startsWith('idx_'));
  expect(indexes.map(({ name }) => name)).toEqual([
    'idx_chat_action_type_created',
    'idx_chat_broken_quotes',
    'idx_chat_created',
    'idx_chat_group_sender_created',
    'idx_chat_sync',
    'idx_chat_user_created',
    'idx_sync_status',
  ]);
  if (!count) return;
  expect(await database.all('SELECT * FROM messages')).toMatchObject([
    { id: 'a', content: 'hi', version: 1, sync_status: 'pending', show_voice_guide: 0 },
    { id: 'b', content: '{"type":"gift"}' },
    { id: 'c', content: '{"type":' },
  ]);
  expect(await database.all('SELECT * FROM sync_meta')).toMatchObject([
    { server_cursor: 'cursor', clear_messages_ts: null },
  ]);
});

it('rejects the database of a newer version without changing it', async () => {
  await makeEarlierFile(5);
  await database.execute(`ALTER TABLE messages RENAME COLUMN content TO body;
    INSERT INTO __drizzle_migrations (hash, created_at) VALUES ('', 9999999999999)`);
  const before = await readSchema();
  await expect(migrateSchema(database)).rejects.toThrow(NewerSchemaError);
  expect(await readSchema()).toEqual(before);
});

it('reverts all changes if one of them fails, and succeeds in the next attempt', async () => {
  await makeEarlierFile(1);
  const before = await readSchema();
  testDatabaseSettings.beforeStatement = (sql) => {
    if (sql.includes('idx_chat_action_type_created')) throw new Error('disk I/O error');
  };
  await expect(migrateSchema(database)).rejects.toMatchObject({ failure: 'io' });
  expect(await readSchema()).toEqual(before);
  testDatabaseSettings.beforeStatement = null;
  await migrateSchema(database);
});
