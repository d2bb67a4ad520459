import { readOptionsFromEnvironment, startBackend } from './index';

async function main(): Promise<void> {
  const backend = await startBackend(readOptionsFromEnvironment());
  console.log(`The backend answers at ${backend.url}`);
  const stop = () => void backend.close().then(() => process.exit(0));
  process.on('SIGINT', stop);
  process.on('SIGTERM', stop);
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
