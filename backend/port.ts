import { createServer, type Server } from 'node:http';
import type { BackendOptions } from './context';

/** Another program already listens on the port that the backend was to use. */
export class PortTakenError extends Error {
  override name = 'PortTakenError';

  constructor(readonly port: number) {
    super(`Port ${port} is taken by another program.`);
  }
}

/** Resolves when the server can be reached; port 0 takes any free one. */
export async function listen(server: Server, options: BackendOptions): Promise<void> {
  const { port = 8080, host = '127.0.0.1' } = options;
  try {
    await new Promise<void>((listening, failed) => {
      server.once('error', failed);
      server.listen(port, host, listening);
    });
  } catch (error) {
    throw (error as NodeJS.ErrnoException).code === 'EADDRINUSE' ? new PortTakenError(port) : error;
  }
}

/** Tells before a long build whether the backend can start after it. */
export async function checkPort(options: BackendOptions): Promise<void> {
  const server = createServer();
  await listen(server, options);
  await new Promise((closed) => server.close(closed));
}
