import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { say, underWay } from './progress';
import { buildEnvironment, root, run } from './run';

/** What every build of the app is made of. */
export const appSources = [
  'src',
  'assets',
  'app.json',
  'app.config.ts',
  'package-lock.json',
  'babel.config.js',
  'metro.config.js',
  'tailwind.config.js',
];

export interface Build {
  /** As the user reads it. */
  name: string;
  platform: 'web' | 'android' | 'ios';
  dir: string;
  sources: string[];
  /** More for the command line. */
  args?: string[];
  settings?: Record<string, string>;
}

function* filesBelow(file: string): Generator<string> {
  if (!fs.statSync(file).isDirectory()) yield file;
  else for (const name of fs.readdirSync(file).sort()) yield* filesBelow(path.join(file, name));
}

/** Changes whenever a build of these sources would. */
function fingerprint({ sources, args = [], settings = {} }: Build): string {
  const hash = createHash('sha256').update(JSON.stringify([args, settings]));
  for (const source of sources) {
    for (const file of filesBelow(path.join(root, source))) {
      if (/\.test\.tsx?$/.test(file)) continue;
      hash.update(path.relative(root, file)).update(fs.readFileSync(file));
    }
  }
  for (const [name, value] of Object.entries(process.env).sort()) {
    if (name.startsWith('EXPO_PUBLIC_')) hash.update(`${name}=${value}`);
  }
  return hash.digest('hex');
}

/**
 * The bundler tells how far it is only where it finds a terminal. There it would hold its errors back
 * until the line that moves is gone, and end before it has told them.
 */
const AS_ON_TERMINAL = `--import=data:text/javascript,${encodeURIComponent(`
  process.stdout.isTTY = true;
  const { error } = console;
  Object.defineProperty(console, 'error', { get: () => error, set: () => undefined });
`)}`;
const EXPO = path.join('node_modules', '.bin', 'expo');

/** Makes a production build, unless it stands already. */
export async function buildOnce(build: Build): Promise<void> {
  const { name, platform, dir, args = [], settings } = build;
  const wanted = fingerprint(build);
  const stamp = path.join(dir, '.sources');
  if (fs.existsSync(stamp) && fs.readFileSync(stamp, 'utf8') === wanted) return;
  // Built aside and moved, so that a stopped build never leaves half an app.
  const fresh = `${dir}.new`;
  fs.rmSync(fresh, { recursive: true, force: true });
  const command = [AS_ON_TERMINAL, EXPO, 'export', '-p', platform, '--output-dir', fresh, ...args];
  const built = await underWay(`Building ${name}`, (tell) =>
    run('node', command, {
      env: { ...buildEnvironment, NODE_ENV: 'production', CI: '0', ...settings },
      onOutput: (text) => {
        const [share] = text.match(/\d+(?=\.\d%)/g)?.slice(-1) ?? [];
        if (share) tell(`${share} %`);
      },
    }),
  );
  if (!built.ok) {
    say(built.output.replace(/\S+ \S+ [▓░]+ +[\d.]+% \( *\d+\/\d+\)\n?/g, ''));
    throw new Error(`Building ${name} has failed`);
  }
  fs.writeFileSync(path.join(fresh, '.sources'), wanted);
  fs.rmSync(dir, { recursive: true, force: true });
  fs.renameSync(fresh, dir);
}
