import { spawn } from 'node:child_process';
import path from 'node:path';
import {
  type BackendOptions,
  readOptionsFromEnvironment,
  PortTakenError,
  startBackend,
} from '../backend';
import { COMMAND_ENVIRONMENT_VARIABLES, PROJECT_ROOT } from './runCommand';

/**
 * Runs Expo's command line tool together with a local backend. When Expo ends, closes the backend
 * and exits.
 */
export async function runWithBackend(
  args: string[],
  options: BackendOptions = {},
  /**
   * Converts the backend's URL to a URL that the app can reach. On a phone, `localhost` would be
   * the phone itself.
   */
  toAppAddress: (url: string) => string = (url) => url,
): Promise<void> {
  const port = Number(process.env.BACKEND_PORT ?? 8090);
  const backend = await startBackend({ ...readOptionsFromEnvironment(), port, ...options }).catch(
    (error: Error) => {
      if (error instanceof PortTakenError) error.message += ' Set BACKEND_PORT to use another one.';
      throw error;
    },
  );
  const address = toAppAddress(backend.url);
  console.log(`The backend runs at ${address}`);
  const app = spawn(path.join(PROJECT_ROOT, 'node_modules', '.bin', 'expo'), args, {
    cwd: PROJECT_ROOT,
    stdio: 'inherit',
    env: { ...COMMAND_ENVIRONMENT_VARIABLES, EXPO_PUBLIC_API_URL: address },
  });
  process.on('SIGINT', () => app.kill('SIGINT'));
  const code = await new Promise<number>((resolve) => {
    app.on('error', () => resolve(1));
    app.on('close', (ended) => resolve(ended ?? 0));
  });
  await backend.close();
  process.exit(code);
}
