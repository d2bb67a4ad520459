import fs from 'node:fs';
import path from 'node:path';
import { process } from './device/node';
import type { PhoneOptions } from './device/startPhone';
import type { JourneyTestsByTitle } from './journey';
import { startSimulatedUser } from './startSimulatedUser';

/**
 * The options for one test from a `*.journey.ts` file. Each test starts the app in a process of its
 * own.
 */
export interface JourneyTestOptions extends Pick<
  PhoneOptions,
  'platform' | 'bundle' | 'folder' | 'backendUrl'
> {
  journeyFile: string;
  testTitle: string;
}

/** Runs one test of a journey, prints the problems, and exits with code 1 if there are any. */
async function runJourneyTest({
  journeyFile,
  testTitle,
  ...options
}: JourneyTestOptions): Promise<void> {
  const { default: journey } = (await import(journeyFile)) as { default: JourneyTestsByTitle };
  const problems = new Set<string>();
  const onProblem = (problem: string) => void problems.add(problem);
  try {
    const name = path.basename(journeyFile, '.journey.ts');
    const user = await startSimulatedUser(name, { ...options, onProblem });
    await journey[testTitle]!(user);
  } catch (error) {
    onProblem((error as Error).stack ?? String(error));
  }
  // `process.exit` does not wait for asynchronous output, so write synchronously.
  fs.writeSync(1, [...problems].join('\n'));
  process.exit(problems.size > 0 ? 1 : 0);
}

void runJourneyTest(JSON.parse(process.argv[2]!) as JourneyTestOptions);
