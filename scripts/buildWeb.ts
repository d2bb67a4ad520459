import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { buildEnvironment, root, run } from './run';

export const webDir = path.resolve(process.env.WEB_DIR ?? path.join(root, 'dist'));

export const webSources = [
  'src',
  'assets',
  'public',
  'app.json',
  'app.config.ts',
  'package-lock.json',
  'babel.config.js',
  'metro.config.js',
  'tailwind.config.js',
];

function* filesBelow(file: string): Generator<string> {
  if (!fs.statSync(file).isDirectory()) yield file;
  else for (const name of fs.readdirSync(file).sort()) yield* filesBelow(path.join(file, name));
}

/** Changes whenever a build of these sources would. */
function fingerprint(sources: string[]): string {
  const hash = createHash('sha256');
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

interface WebBuild {
  /** As the user reads it. */
  name: string;
  dir: string;
  sources: string[];
  settings?: Record<string, string>;
}

/** Makes a production build for the browser, unless it stands already. */
export async function buildPages({ name, dir, sources, settings }: WebBuild): Promise<void> {
  const wanted = fingerprint(sources);
  const stamp = path.join(dir, '.sources');
  if (fs.existsSync(stamp) && fs.readFileSync(stamp, 'utf8') === wanted) return;
  console.log(`Building ${name} …`);
  // Built aside and moved, so that a stopped build never leaves half an app.
  const fresh = `${dir}.new`;
  fs.rmSync(fresh, { recursive: true, force: true });
  const built = await run('expo', ['export', '-p', 'web', '--output-dir', fresh], {
    env: { ...buildEnvironment, NODE_ENV: 'production', CI: '1', ...settings },
  });
  if (!built.ok) {
    console.error(built.output);
    throw new Error(`Building ${name} has failed`);
  }
  fs.writeFileSync(path.join(fresh, '.sources'), wanted);
  fs.rmSync(dir, { recursive: true, force: true });
  fs.renameSync(fresh, dir);
}

export const buildWeb = (): Promise<void> =>
  buildPages({ name: 'the web app', dir: webDir, sources: webSources });

if (require.main === module) {
  buildWeb().catch((error: Error) => {
    console.error(error.message);
    process.exitCode = 1;
  });
}
