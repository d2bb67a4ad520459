import { spawn } from 'node:child_process';
import path from 'node:path';
import { optionsFromEnvironment, startBackend } from '../backend';
import { buildEnvironment, root } from './run';

/** The web app with reload, beside the local backend. */
async function main(): Promise<void> {
  const backend = await startBackend({
    ...optionsFromEnvironment(),
    port: Number(process.env.BACKEND_PORT ?? 8090),
  });
  const app = spawn(
    path.join(root, 'node_modules', '.bin', 'expo'),
    ['start', '--web', '--port', process.env.PORT ?? '8081'],
    { cwd: root, stdio: 'inherit', env: { ...buildEnvironment, EXPO_PUBLIC_API_URL: backend.url } },
  );
  app.on('close', () => void backend.close().then(() => process.exit()));
  process.on('SIGINT', () => app.kill('SIGINT'));
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
