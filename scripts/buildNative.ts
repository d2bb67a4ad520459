/*
 * Checks the phone builds without producing an installable app. For one platform after the other
 * it builds the JavaScript bundle and compiles it with Hermes, then it generates the native
 * projects. A failed check prints its output and marks the process as failed, but the later checks
 * still run. An exception, such as a failed bundle build, ends the run.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { buildPhoneBundle, PHONE_PLATFORMS } from './buildPhoneBundle';
import { printLine, runWithProgress } from './progress';
import {
  COMMAND_ENVIRONMENT_VARIABLES,
  PROJECT_ROOT,
  runCommand,
  type Outcome,
} from './runCommand';

const HERMES_FOLDER = path.join(PROJECT_ROOT, 'node_modules/hermes-compiler/hermesc');
const COMPILER_FILES: Partial<Record<NodeJS.Platform, string>> = {
  linux: 'linux64-bin/hermesc',
  darwin: 'osx-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/**
 * Compiles a bundle with the phone's own engine, Hermes, which rejects some syntax that Node
 * accepts.
 */
async function compileBundle(script: string, work: string): Promise<Outcome> {
  const compiler = COMPILER_FILES[process.platform];
  if (!compiler)
    return { ok: false, output: `The Hermes compiler does not support ${process.platform}` };
  const result = path.join(work, 'app.hbc');
  return runCommand(path.join(HERMES_FOLDER, compiler), [
    '-emit-binary',
    '-O0',
    '-w',
    '-out',
    result,
    script,
  ]);
}

/**
 * Checks that the native projects can be generated. Deletes the projects afterwards, unless they
 * existed before.
 */
async function generateNativeProjects(): Promise<Outcome> {
  const folders = ['android', 'ios'].map((platform) => path.join(PROJECT_ROOT, platform));
  // This must be read before the prebuild, which creates the folders. If even one of them existed,
  // neither is deleted afterwards.
  const isTemporary = !folders.some((folder) => fs.existsSync(folder));
  const generated = await runCommand('expo', ['prebuild', '--no-install', '--clean'], {
    env: { ...COMMAND_ENVIRONMENT_VARIABLES, NODE_ENV: 'production', CI: '1' },
  });
  // A successful exit code is not enough: one key file of each platform must also exist.
  const isMissing = ['android/app/build.gradle', 'ios/Podfile'].some(
    (file) => !fs.existsSync(path.join(PROJECT_ROOT, file)),
  );
  if (isTemporary)
    for (const folder of folders) fs.rmSync(folder, { recursive: true, force: true });
  return { ok: generated.ok && !isMissing, output: generated.output };
}

/**
 * Checks that the bundles for Android and iOS compile and that their native projects can be
 * generated.
 */
async function buildNative(): Promise<void> {
  const work = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-native-'));
  try {
    // The platforms must run in sequence, because both compile to the same `app.hbc` in the work
    // folder.
    for (const platform of PHONE_PLATFORMS) {
      const script = await buildPhoneBundle(platform);
      await runCheck(`${platform} bundle`, () => compileBundle(script, work));
    }
    await runCheck('native projects', generateNativeProjects);
  } finally {
    fs.rmSync(work, { recursive: true, force: true });
  }
}

async function runCheck(name: string, work: () => Promise<Outcome>): Promise<void> {
  const { ok, output } = await runWithProgress(name, work);
  printLine(`${ok ? 'ok' : 'FAILED'}  ${name}`);
  if (ok) return;
  console.error(output);
  // Sets the code instead of exiting, so that the remaining checks and the cleanup in `finally`
  // still run. A later success does not reset it.
  process.exitCode = 1;
}

buildNative().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
