import path from 'node:path';
import { startBackend } from '../backend';
import { buildWeb, webDir } from './buildWeb';
import { root } from './run';

async function main(): Promise<void> {
  await buildWeb();
  const backend = await startBackend({
    port: Number(process.env.PORT ?? 8080),
    host: process.env.HOST ?? '127.0.0.1',
    dataDir: process.env.DATA_DIR ?? path.join(root, '.data'),
    webDir,
  });
  console.log(`\nOmbrin runs at ${backend.url}`);
  console.log('Sign in with any e-mail address; the code is printed here. Ctrl-C ends it.\n');
  const stop = () => void backend.close().then(() => process.exit(0));
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
