import fs from 'node:fs';
import path from 'node:path';

/** Conditions for the next start of the app. */
export interface StartConditions {
  /** The deep link that opens the app. */
  link?: string;
  /**
   * Number of the SQLite page to overwrite with zeros in the database file of the key-value store.
   * Page 2 contains the table, page 3 the table's index.
   */
  corruptPage?: number;
  isOffline?: boolean;
}

const getConditionsFile = (folder: string): string => path.join(folder, 'next-start.json');

export const planNextStart = (folder: string, plan: StartConditions): void =>
  fs.writeFileSync(getConditionsFile(folder), JSON.stringify(plan));

/** Returns the conditions for this start and deletes them. */
export function readStartConditions(folder: string): StartConditions {
  const file = getConditionsFile(folder);
  if (!fs.existsSync(file)) return {};
  const plan = JSON.parse(fs.readFileSync(file, 'utf8')) as StartConditions;
  fs.rmSync(file);
  return plan;
}
