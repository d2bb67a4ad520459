import {
  checkPortIsFree,
  PortTakenError,
  readOptionsFromEnvironment,
  startBackend,
} from '../backend';
import { buildWebApp, webAppBuildDir } from './buildWeb';

async function main(): Promise<void> {
  const options = readOptionsFromEnvironment();
  await checkPortIsFree(options);
  await buildWebApp();
  const backend = await startBackend({ ...options, webDir: webAppBuildDir });
  console.log(`\nOmbrin runs at ${backend.url}`);
  console.log('Sign in with any e-mail address. The code appears here. Press Ctrl-C to stop.\n');
  const stop = () => void backend.close().then(() => process.exit(0));
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}

main().catch((error: Error) => {
  const hint = error instanceof PortTakenError ? ' Set PORT to use another one.' : '';
  console.error(error.message + hint);
  process.exit(1);
});
