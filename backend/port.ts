import { createServer, type Server } from 'node:http';
import type { BackendOptions } from './context';

export class PortTakenError extends Error {
  override name = 'PortTakenError';

  constructor(readonly port: number) {
    super(`Port ${port} is taken by another program.`);
  }
}

/** Resolves when the server accepts connections. Port 0 selects any free port. */
export async function listenOnPort(server: Server, options: BackendOptions): Promise<void> {
  const { port = 8080, host = '127.0.0.1' } = options;
  try {
    await new Promise<void>((resolve, reject) => {
      server.once('error', reject);
      server.listen(port, host, resolve);
    });
  } catch (error) {
    throw (error as NodeJS.ErrnoException).code === 'EADDRINUSE' ? new PortTakenError(port) : error;
  }
}

/**
 * Rejects if the port is taken. Called before the web app is built, so that the user does not wait
 * for the build in vain.
 */
export async function checkPortIsFree(options: BackendOptions): Promise<void> {
  const server = createServer();
  await listenOnPort(server, options);
  await new Promise((resolve) => server.close(resolve));
}
