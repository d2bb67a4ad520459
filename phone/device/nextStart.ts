import fs from 'node:fs';
import path from 'node:path';

/** Conditions for the next start of the app. */
export interface NextStart {
  /** A deep link that starts the app. */
  link?: string;
  /**
   * Number of an unreadable page in the key-value store's file: 2 is the table, 3 the table's
   * index.
   */
  damagedPage?: number;
  isOffline?: boolean;
}

const fileIn = (folder: string): string => path.join(folder, 'next-start.json');

export const planNextStart = (folder: string, plan: NextStart): void =>
  fs.writeFileSync(fileIn(folder), JSON.stringify(plan));

/** Returns the conditions for this start and deletes them. */
export function takePlan(folder: string): NextStart {
  const file = fileIn(folder);
  if (!fs.existsSync(file)) return {};
  const plan = JSON.parse(fs.readFileSync(file, 'utf8')) as NextStart;
  fs.rmSync(file);
  return plan;
}
