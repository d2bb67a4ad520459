import { runWithBackend } from './runWithBackend';
import { findLanIpAddress } from './localAddress';

/**
 * Builds the app for a phone and runs a backend that the phone can reach over the local network.
 */
async function main(): Promise<void> {
  const [platform = 'android', ...args] = process.argv.slice(2);
  const host = findLanIpAddress();
  if (!host) {
    throw new Error('This computer has no address in a local network, so a phone cannot reach it.');
  }
  await runWithBackend([`run:${platform}`, ...args], { host: '0.0.0.0' }, (url) =>
    url.replace('localhost', host),
  );
}

main().catch((error: Error) => {
  console.error(error.message);
  process.exit(1);
});
