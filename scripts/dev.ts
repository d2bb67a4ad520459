import { runBesideBackend } from './besideBackend';

/** The web app with reload, beside the local backend. */
runBesideBackend(['start', '--web', '--port', process.env.PORT ?? '8081']).catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
