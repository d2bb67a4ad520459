import fs from 'node:fs';
import path from 'node:path';

export interface AppStartOptions {
  /** The deep link that opens the app. */
  link?: string;
  /**
   * Number of the SQLite page to overwrite with zeros in the database file of the key-value store.
   * Page 2 contains the table, page 3 the table's index.
   */
  corruptPage?: number;
  isOffline?: boolean;
}

const getAppStartOptionsPath = (folder: string): string => path.join(folder, 'next-start.json');

export const saveOptionsForNextAppStart = (folder: string, options: AppStartOptions): void =>
  fs.writeFileSync(getAppStartOptionsPath(folder), JSON.stringify(options));

/**
 * Returns how the simulated app must start this time, for example offline or with a deep link.
 * Deletes these conditions, because they apply to one start only.
 */
export function readAndDeleteAppStartOptions(folder: string): AppStartOptions {
  const file = getAppStartOptionsPath(folder);
  if (!fs.existsSync(file)) return {};
  const options = JSON.parse(fs.readFileSync(file, 'utf8')) as AppStartOptions;
  fs.rmSync(file);
  return options;
}
