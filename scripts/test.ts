import fs from 'node:fs';
import path from 'node:path';
import { buildPhoneBundle, PHONE_PLATFORMS } from './buildPhoneBundle';
import { buildWebApp, webAppBuildDir } from './buildWeb';
import { findOrInstallChromium } from './findOrInstallChromium';
import { findStartPageLoadingProblems } from './firstLoad';
import { printLine, runWithProgress } from './progress';
import { type Outcome, PROJECT_ROOT, runCommand } from './runCommand';

/** `.ci/run` reads the test counts from this file. */
const testCountsFile = path.join(PROJECT_ROOT, '.cache', 'tests.json');

const counts = { passed: 0, failed: 0 };

/**
 * `passed` and `failed` are numbers of tests. Steps without tests, such as lint, do not set them.
 * If such a step fails, the total number of failures increases by one.
 */
interface StepOutcome extends Outcome {
  passed?: number;
  failed?: number;
}

type ProgressCallback = (state: string) => void;

async function runStep(
  name: string,
  work: (showProgress: ProgressCallback) => Promise<StepOutcome>,
): Promise<boolean> {
  const start = Date.now();
  const { ok, output, passed, failed } = await runWithProgress(name, work).catch(
    (error: Error): StepOutcome => ({ ok: false, output: error.message }),
  );
  const seconds = ((Date.now() - start) / 1000).toFixed(0);
  printLine(`${ok ? 'ok' : 'FAILED'}  ${name} (${seconds} s)`);
  counts.passed += passed ?? 0;
  if (!ok) {
    counts.failed += failed || 1;
    printLine(output);
  }
  return ok;
}

const runBuildStep = (name: string, work: () => Promise<unknown>): Promise<boolean> =>
  runStep(name, async () => {
    await work();
    return { ok: true, output: '' };
  });

/**
 * Returns a function that counts the matches in each part of a program's output and shows the
 * progress, such as "12 of 80".
 */
function createProgressCounter(
  done: RegExp,
  total: number,
  showProgress: ProgressCallback,
): (text: string) => void {
  let sum = 0;
  return (text) => {
    sum += text.match(done)?.length ?? 0;
    showProgress(`${Math.min(sum, total)} of ${total}`);
  };
}

const findFiles = (folder: string, ending: RegExp): string[] =>
  fs
    .readdirSync(path.join(PROJECT_ROOT, folder), { recursive: true, encoding: 'utf8' })
    .filter((file) => ending.test(file))
    .map((file) => path.join(PROJECT_ROOT, folder, file));

const createCommandStep =
  (...[program, ...args]: [string, ...string[]]) =>
  () =>
    runCommand(program, args);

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
  const file = path.join(PROJECT_ROOT, '.cache', 'jest.json');
  fs.rmSync(file, { force: true });
  const { ok, output } = await runCommand(
    'jest',
    ['--json', `--outputFile=${file}`, '--silent', ...args],
    {
      onOutput,
    },
  );
  const result = JSON.parse(fs.readFileSync(file, 'utf8')) as JestResult;
  // Hide test files that have passed, so that failures are easy to find.
  return { ...result, ok, output: output.replace(/^PASS .*\n/gm, '') };
}

const countFailedTests = (result: JestResult): number =>
  result.numFailedTests + result.numRuntimeErrorTestSuites;

async function runUnitTests(showProgress: ProgressCallback): Promise<StepOutcome> {
  const total = ['src', 'scripts', 'backend'].flatMap((folder) =>
    findFiles(folder, /\.test\.tsx?$/),
  ).length;
  const first = await runJest([], createProgressCounter(/^(PASS|FAIL) /gm, total, showProgress));
  if (first.ok) return { ok: true, output: '', passed: first.numPassedTests };
  const failed = first.testResults.filter(({ status }) => status === 'failed');
  printLine(first.output);
  // All tests at once can overload a busy machine, so run failed files again, one at a time.
  printLine(
    `Running again, one at a time: ${failed.map(({ name }) => path.relative(PROJECT_ROOT, name)).join(', ')}`,
  );
  const files = failed.map(({ name }) => name);
  const again = await runJest(['--runInBand', '--runTestsByPath', ...files]);
  return {
    ...again,
    passed: first.numPassedTests + countFailedTests(first) - countFailedTests(again),
    failed: countFailedTests(again),
  };
}

async function runBrowserJourneys(showProgress: ProgressCallback): Promise<StepOutcome> {
  const browser = findOrInstallChromium();
  const total = findFiles('e2e', /\.journey\.ts$/)
    .map((file) => fs.readFileSync(file, 'utf8').match(/^test\(/gm)?.length ?? 0)
    .reduce((sum, tests) => sum + tests, 0);
  const outcome = await runCommand('tsx', ['e2e/run.ts'], {
    env: { ...process.env, CHROMIUM_PATH: browser },
    onOutput: createProgressCounter(/^(not )?ok /gm, total, showProgress),
  });
  // If a test file fails, it runs a second time, and each count is printed again. The second count
  // covers only the repeated files.
  const counts = (what: string) =>
    [...outcome.output.matchAll(new RegExp(`\\n# ${what} (\\d+)`, 'g'))].map(([, n]) => Number(n));
  const [passed = 0] = counts('pass');
  const [failedAtFirst = 0, failed = failedAtFirst] = counts('fail');
  const secondTry = /^Running again.*/m.exec(outcome.output);
  if (secondTry) printLine(secondTry[0]);
  return {
    ...outcome,
    ok: outcome.ok && passed > 0,
    passed: passed + failedAtFirst - failed,
    failed,
  };
}

async function runPhoneJourneys(showProgress: ProgressCallback): Promise<StepOutcome> {
  const total = findFiles('phone', /\.journey\.ts$/).length * PHONE_PLATFORMS.length;
  const outcome = await runCommand('tsx', ['phone/run.ts'], {
    onOutput: createProgressCounter(/^(ok|FAILED) /gm, total, showProgress),
  });
  const passed = outcome.output.match(/^ok /gm)?.length ?? 0;
  // Failed journeys run twice, and only the second result counts.
  const [, secondTry, again = ''] = /^(Running again.*)([^]*)/m.exec(outcome.output) ?? [];
  const failed = again.match(/^FAILED /gm)?.length ?? 0;
  if (secondTry) printLine(secondTry);
  return { ...outcome, ok: outcome.ok && passed > 0, passed, failed };
}

async function testFirstLoad(): Promise<Outcome> {
  const faults = findStartPageLoadingProblems(webAppBuildDir);
  return { ok: faults.length === 0, output: faults.join('\n') };
}

async function main(): Promise<void> {
  fs.mkdirSync(path.dirname(testCountsFile), { recursive: true });
  fs.rmSync(testCountsFile, { force: true });
  const webBuild = runBuildStep('web build', buildWebApp);
  // Build one after the other, because each build uses all cores and much memory.
  const phoneBuilds = webBuild.then(() =>
    runBuildStep('phone builds', async () => {
      for (const platform of PHONE_PLATFORMS) await buildPhoneBundle(platform);
    }),
  );
  await Promise.all([
    phoneBuilds,
    runStep('type check', createCommandStep('tsc', '--noEmit')),
    runStep(
      'type check for phones',
      createCommandStep('tsc', '--noEmit', '-p', 'tsconfig.native.json'),
    ),
    runStep('lint', createCommandStep('eslint', '.', '--max-warnings', '0')),
    runStep(
      'imports',
      createCommandStep('depcruise', 'src', 'backend', '--config', '.dependency-cruiser.cjs'),
    ),
    runStep('texts', createCommandStep('tsx', 'scripts/texts/checkTexts.ts')),
    runStep('format', createCommandStep('prettier', '--check', '.')),
  ]);
  await runStep('unit tests', runUnitTests);
  if (await webBuild) {
    await runStep('first load', testFirstLoad);
    await runStep('browser journeys', runBrowserJourneys);
  }
  if (await phoneBuilds) await runStep('phone journeys', runPhoneJourneys);
  fs.writeFileSync(testCountsFile, JSON.stringify(counts));
  console.log(`${counts.passed} passed, ${counts.failed} failed`);
  if (counts.failed > 0) process.exitCode = 1;
}

void main();
