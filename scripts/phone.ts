import { runBesideBackend } from './besideBackend';
import { findLocalAddress } from './localAddress';

/** Builds the app for a phone, which finds the backend of this computer in the local network. */
async function main(): Promise<void> {
  const [platform = 'android', ...args] = process.argv.slice(2);
  const host = findLocalAddress();
  if (!host) {
    throw new Error('A phone cannot reach this computer: it is in no local network.');
  }
  await runBesideBackend([`run:${platform}`, ...args], { host: '0.0.0.0' }, (url) =>
    url.replace('localhost', host),
  );
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
