/*
 * Returns the path of a Chromium browser for the browser journeys. It searches first, tries an
 * installation only if nothing is found, and then searches again.
 */
import { execFileSync, spawnSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';

const browserCommands = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

function findChromium(): string | undefined {
  if (process.env.CHROMIUM_PATH) return process.env.CHROMIUM_PATH;
  const folders = (process.env.PATH ?? '').split(path.delimiter);
  // Folder order wins over command order: `google-chrome` in the first folder is chosen before
  // `chromium` in the second.
  return folders
    .flatMap((folder) => browserCommands.map((name) => path.join(folder, name)))
    .find((file) => fs.existsSync(file));
}

/** Installs Chromium from Debian's packages if the current user has permission. */
function installChromium(): void {
  const isRoot = process.getuid?.() === 0;
  const prefix = isRoot ? [] : ['sudo', '-n'];
  // With `-n`, sudo fails instead of asking for a password, so the script never waits for input
  // here.
  if (!isRoot && spawnSync('sudo', ['-n', 'true']).status !== 0) return;
  // Without apt-get the status is null, which also ends the attempt.
  if (spawnSync('apt-get', ['--version']).status !== 0) return;
  console.log('Installing Chromium …');
  for (const args of [
    ['update', '-qq'],
    ['install', '-y', '-qq', 'chromium'],
  ]) {
    const [command, ...rest] = [...prefix, 'apt-get', ...args];
    execFileSync(command!, rest, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    });
  }
}

export function findOrInstallChromium(): string {
  const found = findChromium();
  if (found) return found;
  try {
    installChromium();
  } catch {
    // Ignore this error: if Chromium is still missing, the error below explains what to do.
  }
  // The second search decides, not the outcome of the installation.
  const installed = findChromium();
  if (installed) return installed;
  throw new Error(
    'The browser journeys need Chromium: run "sudo apt-get install chromium", or set CHROMIUM_PATH',
  );
}
