import fs from 'node:fs';
import path from 'node:path';

/** What the next start of the app meets. */
export interface NextStart {
  /** A link in another app starts it. */
  link?: string;
  /** The page of the key-value store that the flash has lost: 2 is its table, 3 the table's index. */
  damagedPage?: number;
  isOffline?: boolean;
}

const fileIn = (folder: string): string => path.join(folder, 'next-start.json');

export const planNextStart = (folder: string, plan: NextStart): void =>
  fs.writeFileSync(fileIn(folder), JSON.stringify(plan));

/** What has been planned for this start, which is for once. */
export function takePlan(folder: string): NextStart {
  const file = fileIn(folder);
  if (!fs.existsSync(file)) return {};
  const plan = JSON.parse(fs.readFileSync(file, 'utf8')) as NextStart;
  fs.rmSync(file);
  return plan;
}
