/*
 * Starts the Expo development server on a free port, lets it use the test backend, and walks
 * through sign-in, chat and the Me tab while collecting console errors. The backend must be open
 * first, because its URL is passed to the server through the environment.
 */
import assert from 'node:assert/strict';
import { spawn, type ChildProcess } from 'node:child_process';
import { createServer, type AddressInfo } from 'node:net';
import path from 'node:path';
import { after, before, test } from 'node:test';
import { COMMAND_ENVIRONMENT_VARIABLES, PROJECT_ROOT } from '../scripts/runCommand';
import { TestBackendAndBrowser } from './support/world';

let world: TestBackendAndBrowser;
let developmentServer: ChildProcess;
let address: string;

const findFreePort = (): Promise<number> =>
  new Promise((found) => {
    // Port 0 lets the operating system choose a free port. The promise resolves only after the
    // probe has closed, so that the development server can bind to the port.
    const server = createServer().listen(0, () => {
      const { port } = server.address() as AddressInfo;
      server.close(() => found(port));
    });
  });

/** Waits until the development server responds. Before that, the port is closed. */
async function waitForServer(): Promise<void> {
  // The exit code is null while the process runs. If it exits early, the loop ends and the setup
  // fails with the code instead of polling forever.
  while (developmentServer.exitCode === null) {
    if (
      await fetch(address).then(
        ({ ok }) => ok,
        () => false,
      )
    )
      return;
    await new Promise((later) => setTimeout(later, 500));
  }
  throw new Error(`The development server exited with code ${developmentServer.exitCode}`);
}

before(async () => {
  world = await TestBackendAndBrowser.open();
  const port = await findFreePort();
  address = `http://localhost:${port}`;
  developmentServer = spawn(
    path.join(PROJECT_ROOT, 'node_modules/.bin/expo'),
    ['start', '--web', '--port', String(port)],
    {
      cwd: PROJECT_ROOT,
      stdio: 'ignore',
      env: {
        ...COMMAND_ENVIRONMENT_VARIABLES,
        CI: '1',
        BROWSER: 'none',
        EXPO_PUBLIC_API_URL: world.url,
      },
    },
  );
  await waitForServer();
});
after(async () => {
  // The process is undefined if the setup failed before it was started.
  developmentServer?.kill();
  await world.close();
});

test('the development build logs no errors', async () => {
  const phone = await world.phone(address);
  const consoleErrors: string[] = [];
  phone.page.on('console', (message) => {
    if (message.type() === 'error') consoleErrors.push(message.text());
  });
  await phone.signIn('dev@example.com');
  await phone.openChat('Noa');
  await phone.waitForMoreMessages('Noa', 0);
  await phone.sendMessage('Hello!');
  await phone.waitForMoreMessages('Noa', 1);
  await phone.press('Back');
  await phone.openMeTab();
  await phone.press('More');
  assert.deepEqual(consoleErrors, []);
});
