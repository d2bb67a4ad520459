import fs from 'node:fs';
import path from 'node:path';
import { process } from './device/node';
import { startPhone, type PhoneOptions } from './device/startPhone';
import type { Journey } from './journey';
import { User } from './User';

/** What is lived through: one start of one journey, in a process of its own. */
export interface Life extends Pick<PhoneOptions, 'platform' | 'bundle' | 'folder' | 'backendUrl'> {
  journey: string;
  start: string;
}

const root = path.resolve(__dirname, '..');

async function live({ journey, start, ...options }: Life): Promise<void> {
  const { default: starts } = (await import(journey)) as { default: Journey };
  const problems = new Set<string>();
  const phone = await startPhone({
    ...options,
    modules: path.join(root, 'node_modules'),
    appConfig: JSON.parse(fs.readFileSync(path.join(root, 'app.json'), 'utf8')).expo,
    onProblem: (problem) => problems.add(problem),
  });
  try {
    phone.run();
    const address = `${path.basename(journey, '.journey.ts')}-${options.platform}@example.com`;
    await starts[start]!(new User(phone, options.backendUrl, address));
  } catch (error) {
    problems.add((error as Error).stack ?? String(error));
  }
  fs.writeSync(1, [...problems].join('\n'));
  process.exit(problems.size > 0 ? 1 : 0);
}

void live(JSON.parse(process.argv[2]!) as Life);
