import fs from 'node:fs';
import path from 'node:path';
import { buildPhone, PHONES } from './buildPhone';
import { buildWeb, webDir } from './buildWeb';
import { chromium } from './chromium';
import { checkFirstLoad } from './firstLoad';
import { say, underWay } from './progress';
import { type Outcome, root, run } from './run';

/** `.ci/run` reads the test counts from this file. */
const countsFile = path.join(root, '.cache', 'tests.json');

const counts = { passed: 0, failed: 0 };

/** Steps without test counts, such as lint, count as one failure if they fail. */
interface StepOutcome extends Outcome {
  passed?: number;
  failed?: number;
}

/** Updates the displayed progress of a step. */
type Tell = (state: string) => void;

async function step(name: string, work: (tell: Tell) => Promise<StepOutcome>): Promise<boolean> {
  const start = Date.now();
  const { ok, output, passed, failed } = await underWay(name, work).catch(
    (error: Error): StepOutcome => ({ ok: false, output: error.message }),
  );
  const seconds = ((Date.now() - start) / 1000).toFixed(0);
  say(`${ok ? 'ok' : 'FAILED'}  ${name} (${seconds} s)`);
  counts.passed += passed ?? 0;
  if (!ok) {
    counts.failed += failed || 1;
    say(output);
  }
  return ok;
}

const runBuildStep = (name: string, work: () => Promise<unknown>): Promise<boolean> =>
  step(name, async () => {
    await work();
    return { ok: true, output: '' };
  });

/** Counts matches in a program's output and shows the progress as "12 of 80". */
function createProgressCounter(done: RegExp, total: number, tell: Tell): (text: string) => void {
  let sum = 0;
  return (text) => {
    sum += text.match(done)?.length ?? 0;
    tell(`${Math.min(sum, total)} of ${total}`);
  };
}

/** Returns all files in a folder whose names match. */
const filesIn = (folder: string, ending: RegExp): string[] =>
  fs
    .readdirSync(path.join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter((file) => ending.test(file))
    .map((file) => path.join(root, folder, file));

const command =
  (...[program, ...args]: [string, ...string[]]) =>
  () =>
    run(program, args);

interface JestResult {
  numPassedTests: number;
  numFailedTests: number;
  numRuntimeErrorTestSuites: number;
  testResults: { name: string; status: string }[];
}

async function runJest(
  args: string[],
  onOutput?: (text: string) => void,
): Promise<Outcome & JestResult> {
  const file = path.join(root, '.cache', 'jest.json');
  fs.rmSync(file, { force: true });
  const { ok, output } = await run(
    'jest',
    ['--json', `--outputFile=${file}`, '--silent', ...args],
    {
      onOutput,
    },
  );
  const result = JSON.parse(fs.readFileSync(file, 'utf8')) as JestResult;
  // Hide passed files, so that failures are easy to find.
  return { ...result, ok, output: output.replace(/^PASS .*\n/gm, '') };
}

const countFailed = (result: JestResult): number =>
  result.numFailedTests + result.numRuntimeErrorTestSuites;

async function unitTests(tell: Tell): Promise<StepOutcome> {
  const total = ['src', 'scripts', 'backend'].flatMap((folder) =>
    filesIn(folder, /\.test\.tsx?$/),
  ).length;
  const first = await runJest([], createProgressCounter(/^(PASS|FAIL) /gm, total, tell));
  if (first.ok) return { ok: true, output: '', passed: first.numPassedTests };
  const failed = first.testResults.filter(({ status }) => status === 'failed');
  say(first.output);
  // All tests at once can overload a busy machine, so run failed files again, one at a time.
  say(
    `Running again, one at a time: ${failed.map(({ name }) => path.relative(root, name)).join(', ')}`,
  );
  const files = failed.map(({ name }) => name);
  const again = await runJest(['--runInBand', '--runTestsByPath', ...files]);
  return {
    ...again,
    passed: first.numPassedTests + countFailed(first) - countFailed(again),
    failed: countFailed(again),
  };
}

async function browserJourneys(tell: Tell): Promise<StepOutcome> {
  const browser = chromium();
  const total = filesIn('e2e', /\.journey\.ts$/)
    .map((file) => fs.readFileSync(file, 'utf8').match(/^test\(/gm)?.length ?? 0)
    .reduce((sum, tests) => sum + tests, 0);
  const outcome = await run('tsx', ['e2e/run.ts'], {
    env: { ...process.env, CHROMIUM_PATH: browser },
    onOutput: createProgressCounter(/^(not )?ok /gm, total, tell),
  });
  // Failed files run twice. The second counts cover only those files.
  const counts = (what: string) =>
    [...outcome.output.matchAll(new RegExp(`\\n# ${what} (\\d+)`, 'g'))].map(([, n]) => Number(n));
  const [passed = 0] = counts('pass');
  const [failedAtFirst = 0, failed = failedAtFirst] = counts('fail');
  const secondTry = /^Running again.*/m.exec(outcome.output);
  if (secondTry) say(secondTry[0]);
  return {
    ...outcome,
    ok: outcome.ok && passed > 0,
    passed: passed + failedAtFirst - failed,
    failed,
  };
}

async function phoneJourneys(tell: Tell): Promise<StepOutcome> {
  const total = filesIn('phone', /\.journey\.ts$/).length * PHONES.length;
  const outcome = await run('tsx', ['phone/run.ts'], {
    onOutput: createProgressCounter(/^(ok|FAILED) /gm, total, tell),
  });
  const passed = outcome.output.match(/^ok /gm)?.length ?? 0;
  // Failed journeys run twice, and only the second result counts.
  const [, secondTry, again = ''] = /^(Running again.*)([^]*)/m.exec(outcome.output) ?? [];
  const failed = again.match(/^FAILED /gm)?.length ?? 0;
  if (secondTry) say(secondTry);
  return { ...outcome, ok: outcome.ok && passed > 0, passed, failed };
}

async function firstLoad(): Promise<Outcome> {
  const faults = checkFirstLoad(webDir);
  return { ok: faults.length === 0, output: faults.join('\n') };
}

async function main(): Promise<void> {
  fs.mkdirSync(path.dirname(countsFile), { recursive: true });
  fs.rmSync(countsFile, { force: true });
  const webBuild = runBuildStep('web build', buildWeb);
  // Build one after the other, because each build uses all cores and much memory.
  const phoneBuilds = webBuild.then(() =>
    runBuildStep('phone builds', async () => {
      for (const platform of PHONES) await buildPhone(platform);
    }),
  );
  await Promise.all([
    phoneBuilds,
    step('type check', command('tsc', '--noEmit')),
    step('type check for phones', command('tsc', '--noEmit', '-p', 'tsconfig.native.json')),
    step('lint', command('eslint', '.', '--max-warnings', '0')),
    step('imports', command('depcruise', 'src', 'backend', '--config', '.dependency-cruiser.cjs')),
    step('texts', command('tsx', 'scripts/texts/checkTexts.ts')),
    step('format', command('prettier', '--check', '.')),
  ]);
  await step('unit tests', unitTests);
  if (await webBuild) {
    await step('first load', firstLoad);
    await step('browser journeys', browserJourneys);
  }
  if (await phoneBuilds) await step('phone journeys', phoneJourneys);
  fs.writeFileSync(countsFile, JSON.stringify(counts));
  console.log(`${counts.passed} passed, ${counts.failed} failed`);
  if (counts.failed > 0) process.exitCode = 1;
}

void main();
