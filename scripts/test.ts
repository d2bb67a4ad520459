import fs from 'node:fs';
import path from 'node:path';
import { buildWeb } from './buildWeb';
import { chromium } from './chromium';
import { type Outcome, root, run } from './run';

/** Where .ci/run finds what the test runs counted. */
const countsFile = path.join(root, '.cache', 'tests.json');

const counts = { passed: 0, failed: 0 };
let broken = false;

async function step(name: string, work: () => Promise<Outcome>): Promise<boolean> {
  const start = Date.now();
  const { ok, output } = await work().catch((error: Error) => ({
    ok: false,
    output: error.message,
  }));
  const seconds = ((Date.now() - start) / 1000).toFixed(0);
  console.log(`${ok ? 'ok' : 'FAILED'}  ${name} (${seconds} s)`);
  if (!ok) {
    broken = true;
    console.log(output);
  }
  return ok;
}

const command =
  (...[program, ...args]: [string, ...string[]]) =>
  () =>
    run(program, args);

async function unitTests(): Promise<Outcome> {
  const file = path.join(root, '.cache', 'jest.json');
  fs.rmSync(file, { force: true });
  const outcome = await run('jest', ['--json', `--outputFile=${file}`, '--silent']);
  const result = JSON.parse(fs.readFileSync(file, 'utf8')) as {
    numPassedTests: number;
    numFailedTests: number;
    numRuntimeErrorTestSuites: number;
  };
  counts.passed += result.numPassedTests;
  counts.failed += result.numFailedTests + result.numRuntimeErrorTestSuites;
  return outcome;
}

async function journeys(): Promise<Outcome> {
  const browser = chromium();
  const outcome = await run('tsx', ['e2e/run.ts'], {
    env: { ...process.env, CHROMIUM_PATH: browser },
  });
  const count = (what: string) => Number(outcome.output.match(`\\n# ${what} (\\d+)`)?.[1] ?? 0);
  counts.passed += count('pass');
  counts.failed += count('fail');
  return { ok: outcome.ok && count('pass') > 0, output: outcome.output };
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
    step('lint', command('eslint', '.', '--max-warnings', '0')),
    step('rooms', command('depcruise', 'src', 'backend', '--config', '.dependency-cruiser.cjs')),
    step('format', command('prettier', '--check', '.')),
  ]);
  await step('unit tests', unitTests);
  if (await built) await step('browser journeys', journeys);
  fs.writeFileSync(countsFile, JSON.stringify(counts));
  console.log(`${counts.passed} passed, ${counts.failed} failed`);
  if (broken || counts.failed > 0) process.exitCode = 1;
}

void main();
