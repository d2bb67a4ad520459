import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { buildEnvironment, root, run } from './run';

const env: NodeJS.ProcessEnv = { ...buildEnvironment, NODE_ENV: 'production', CI: '1' };

/** Both phones' bundles and native projects, so that they never rot; nothing of it is kept. */
async function buildNative(): Promise<void> {
  const work = fs.mkdtempSync(path.join(os.tmpdir(), 'ombrin-native-'));
  try {
    for (const platform of ['android', 'ios']) {
      const bundled = await run(
        'expo',
        ['export', '-p', platform, '--output-dir', path.join(work, platform)],
        { env },
      );
      report(`${platform} bundle`, bundled);
    }
    const folders = ['android', 'ios'].map((platform) => path.join(root, platform));
    const before = folders.filter((folder) => fs.existsSync(folder));
    const generated = await run('expo', ['prebuild', '--no-install', '--clean'], { env });
    const missing = ['android/app/build.gradle', 'ios/Podfile'].filter(
      (file) => !fs.existsSync(path.join(root, file)),
    );
    if (before.length === 0) {
      for (const folder of folders) fs.rmSync(folder, { recursive: true, force: true });
    }
    report('native projects', {
      ok: generated.ok && missing.length === 0,
      output: generated.output,
    });
  } finally {
    fs.rmSync(work, { recursive: true, force: true });
  }
}

function report(what: string, { ok, output }: { ok: boolean; output: string }): void {
  console.log(`${ok ? 'ok' : 'FAILED'}  ${what}`);
  if (ok) return;
  console.error(output);
  process.exitCode = 1;
}

void buildNative();
