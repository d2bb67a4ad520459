import fs from 'node:fs';
import path from 'node:path';

export interface AppStartConditions {
  /** The deep link that opens the app. */
  link?: string;
  /**
   * Number of the SQLite page to overwrite with zeros in the database file of the key-value store.
   * Page 2 contains the table, page 3 the table's index.
   */
  corruptPage?: number;
  isOffline?: boolean;
}

const getAppStartConditionsPath = (folder: string): string => path.join(folder, 'next-start.json');

export const saveConditionsForNextAppStart = (
  folder: string,
  conditions: AppStartConditions,
): void => fs.writeFileSync(getAppStartConditionsPath(folder), JSON.stringify(conditions));

/**
 * Returns how the simulated app must start this time, for example offline or with a deep link.
 * Deletes these conditions, because they apply to one start only.
 */
export function readAndDeleteAppStartConditions(folder: string): AppStartConditions {
  const file = getAppStartConditionsPath(folder);
  if (!fs.existsSync(file)) return {};
  const conditions = JSON.parse(fs.readFileSync(file, 'utf8')) as AppStartConditions;
  fs.rmSync(file);
  return conditions;
}
