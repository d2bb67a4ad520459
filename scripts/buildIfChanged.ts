import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { printLine, runWithProgress } from './progress';
import { COMMAND_ENVIRONMENT_VARIABLES, PROJECT_ROOT, runCommand } from './runCommand';

/** The files that every build of the app depends on. */
export const appSourcePaths = [
  'src',
  'assets',
  'app.json',
  'app.config.ts',
  'package-lock.json',
  'babel.config.js',
  'metro.config.js',
  'tailwind.config.js',
];

export interface BuildOptions {
  /** The build's name, for progress and error messages. */
  name: string;
  platform: 'web' | 'android' | 'ios';
  dir: string;
  sourcePaths: string[];
  /** Additional arguments for the build command, `expo export`. */
  args?: string[];
  settings?: Record<string, string>;
}

function* listFiles(file: string): Generator<string> {
  if (!fs.statSync(file).isDirectory()) yield file;
  else for (const name of fs.readdirSync(file).sort()) yield* listFiles(path.join(file, name));
}

/**
 * Returns a hash of everything that affects the build. If the hash has changed, the app must be
 * built again.
 */
function hashBuildInputs({ sourcePaths, args = [], settings = {} }: BuildOptions): string {
  const hash = createHash('sha256').update(JSON.stringify([args, settings]));
  for (const source of sourcePaths) {
    for (const file of listFiles(path.join(PROJECT_ROOT, source))) {
      if (/\.test\.tsx?$/.test(file)) continue;
      hash.update(path.relative(PROJECT_ROOT, file)).update(fs.readFileSync(file));
    }
  }
  for (const [name, value] of Object.entries(process.env).sort()) {
    if (name.startsWith('EXPO_PUBLIC_')) hash.update(`${name}=${value}`);
  }
  return hash.digest('hex');
}

/**
 * Pretends that the output is a terminal, because Expo reports its progress only there. On a
 * terminal, Expo also replaces `console.error` and can lose the last errors, so this code prevents
 * the replacement.
 */
const SHOW_EXPO_PROGRESS_NODE_OPTION = `--import=data:text/javascript,${encodeURIComponent(`
  process.stdout.isTTY = true;
  const { error } = console;
  Object.defineProperty(console, 'error', { get: () => error, set: () => undefined });
`)}`;
const EXPO_COMMAND = path.join('node_modules', '.bin', 'expo');

/** Makes a production build, unless one exists for the current sources. */
export async function buildIfChanged(build: BuildOptions): Promise<void> {
  const { name, platform, dir, args = [], settings } = build;
  const hash = hashBuildInputs(build);
  const hashFile = path.join(dir, '.sources');
  if (fs.existsSync(hashFile) && fs.readFileSync(hashFile, 'utf8') === hash) return;
  // Build to a temporary folder, so that an interrupted build never leaves an incomplete app.
  const temporaryDir = `${dir}.new`;
  fs.rmSync(temporaryDir, { recursive: true, force: true });
  const command = [
    SHOW_EXPO_PROGRESS_NODE_OPTION,
    EXPO_COMMAND,
    'export',
    '-p',
    platform,
    '--output-dir',
    temporaryDir,
    ...args,
  ];
  const built = await runWithProgress(`Building ${name}`, (showProgress) =>
    runCommand('node', command, {
      env: { ...COMMAND_ENVIRONMENT_VARIABLES, NODE_ENV: 'production', CI: '0', ...settings },
      onOutput: (text) => {
        const [percentage] = text.match(/\d+(?=\.\d%)/g)?.slice(-1) ?? [];
        if (percentage) showProgress(`${percentage} %`);
      },
    }),
  );
  if (!built.ok) {
    printLine(built.output.replace(/\S+ \S+ [▓░]+ +[\d.]+% \( *\d+\/\d+\)\n?/g, ''));
    throw new Error(`Building ${name} failed`);
  }
  fs.writeFileSync(path.join(temporaryDir, '.sources'), hash);
  fs.rmSync(dir, { recursive: true, force: true });
  fs.renameSync(temporaryDir, dir);
}
