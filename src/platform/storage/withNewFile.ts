import { deleteDatabaseSync, openDatabaseSync } from 'expo-sqlite';
import { Storage } from 'expo-sqlite/kv-store';
import { DatabaseError } from '../database/DatabaseError';

/** The file of the key-value store, which is the library's own. */
const FILE = 'ExpoSQLiteStorage';

function closeFile(): void {
  Storage.closeSync();
  // What failed while it was opened is open still, and the library counts who has it.
  const left = openDatabaseSync(FILE);
  try {
    for (;;) left.closeSync();
  } catch {
    // Nobody has it any more.
  }
}

function replaceFile(): void {
  closeFile();
  deleteDatabaseSync(FILE);
}

/**
 * Reads again from an empty file where the old one is damaged, which would end the app at each start,
 * for good. Its user signs in once more, and finds the chats. Before that the file is opened anew: the
 * damage may be in this connection's memory only.
 */
export function withNewFile<Result>(read: () => Result): Result {
  for (const remedy of [closeFile, replaceFile]) {
    try {
      return read();
    } catch (error) {
      if (DatabaseError.from(error).failure !== 'damaged') throw error;
      remedy();
    }
  }
  return read();
}
