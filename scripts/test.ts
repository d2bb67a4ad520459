import fs from 'node:fs';
import path from 'node:path';
import { buildWeb, webDir } from './buildWeb';
import { chromium } from './chromium';
import { checkFirstLoad } from './firstLoad';
import { type Outcome, root, run } from './run';

/** Where .ci/run finds what the test runs counted. */
const countsFile = path.join(root, '.cache', 'tests.json');

const counts = { passed: 0, failed: 0 };

/** A step that runs no tests of its own counts as one failure when it fails. */
interface StepOutcome extends Outcome {
  passed?: number;
  failed?: number;
}

async function step(name: string, work: () => Promise<StepOutcome>): Promise<boolean> {
  const start = Date.now();
  const { ok, output, passed, failed } = await work().catch((error: Error): StepOutcome => ({
    ok: false,
    output: error.message,
  }));
  const seconds = ((Date.now() - start) / 1000).toFixed(0);
  console.log(`${ok ? 'ok' : 'FAILED'}  ${name} (${seconds} s)`);
  counts.passed += passed ?? 0;
  if (!ok) {
    counts.failed += failed || 1;
    console.log(output);
  }
  return ok;
}

const command =
  (...[program, ...args]: [string, ...string[]]) =>
  () =>
    run(program, args);

async function unitTests(): Promise<StepOutcome> {
  const file = path.join(root, '.cache', 'jest.json');
  fs.rmSync(file, { force: true });
  const outcome = await run('jest', ['--json', `--outputFile=${file}`, '--silent']);
  const result = JSON.parse(fs.readFileSync(file, 'utf8')) as {
    numPassedTests: number;
    numFailedTests: number;
    numRuntimeErrorTestSuites: number;
  };
  return {
    ...outcome,
    passed: result.numPassedTests,
    failed: result.numFailedTests + result.numRuntimeErrorTestSuites,
  };
}

async function journeys(): Promise<StepOutcome> {
  const browser = chromium();
  const outcome = await run('tsx', ['e2e/run.ts'], {
    env: { ...process.env, CHROMIUM_PATH: browser },
  });
  // What failed is run again, and the second figures are about that alone.
  const counts = (what: string) =>
    [...outcome.output.matchAll(new RegExp(`\\n# ${what} (\\d+)`, 'g'))].map(([, n]) => Number(n));
  const [passed = 0] = counts('pass');
  const [failedAtFirst = 0, failed = failedAtFirst] = counts('fail');
  const secondTry = /^Again.*/m.exec(outcome.output);
  if (secondTry) console.log(secondTry[0]);
  return {
    ...outcome,
    ok: outcome.ok && passed > 0,
    passed: passed + failedAtFirst - failed,
    failed,
  };
}

async function firstLoad(): Promise<Outcome> {
  const faults = checkFirstLoad(webDir);
  return { ok: faults.length === 0, output: faults.join('\n') };
}

async function main(): Promise<void> {
  fs.mkdirSync(path.dirname(countsFile), { recursive: true });
  fs.rmSync(countsFile, { force: true });
  const built = step('web build', async () => {
    await buildWeb();
    return { ok: true, output: '' };
  });
  await Promise.all([
    built,
    step('type check', command('tsc', '--noEmit')),
    step('type check for phones', command('tsc', '--noEmit', '-p', 'tsconfig.native.json')),
    step('lint', command('eslint', '.', '--max-warnings', '0')),
    step('rooms', command('depcruise', 'src', 'backend', '--config', '.dependency-cruiser.cjs')),
    step('texts', command('tsx', 'scripts/texts/checkTexts.ts')),
    step('format', command('prettier', '--check', '.')),
  ]);
  await step('unit tests', unitTests);
  if (await built) {
    await step('first load', firstLoad);
    await step('browser journeys', journeys);
  }
  fs.writeFileSync(countsFile, JSON.stringify(counts));
  console.log(`${counts.passed} passed, ${counts.failed} failed`);
  if (counts.failed > 0) process.exitCode = 1;
}

void main();
