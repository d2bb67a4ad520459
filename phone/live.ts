import fs from 'node:fs';
import path from 'node:path';
import { process } from './device/node';
import type { PhoneOptions } from './device/startPhone';
import type { Journey } from './journey';
import { startUser } from './startUser';

/** What is lived through: one start of one journey, in a process of its own. */
export interface Life extends Pick<PhoneOptions, 'platform' | 'bundle' | 'folder' | 'backendUrl'> {
  journey: string;
  start: string;
}

async function live({ journey, start, ...options }: Life): Promise<void> {
  const { default: starts } = (await import(journey)) as { default: Journey };
  const problems = new Set<string>();
  const onProblem = (problem: string) => void problems.add(problem);
  try {
    const name = path.basename(journey, '.journey.ts');
    await starts[start]!(await startUser(name, { ...options, onProblem }));
  } catch (error) {
    onProblem((error as Error).stack ?? String(error));
  }
  fs.writeSync(1, [...problems].join('\n'));
  process.exit(problems.size > 0 ? 1 : 0);
}

void live(JSON.parse(process.argv[2]!) as Life);
