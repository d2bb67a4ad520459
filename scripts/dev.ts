import { runWithBackend } from './runWithBackend';

/** Runs the web app with hot reload and a local backend. */
runWithBackend(['start', '--web', '--port', process.env.PORT ?? '8081']).catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
