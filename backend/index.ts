import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { createChatModel } from './ai/chatModel';
import { resumeCompletions } from './ai/completions';
import { Calls } from './calls/Calls';
import { openRooms } from './calls/room';
import { tidyCommunities } from './community/communities';
import { createContext } from './context';
import type { BackendOptions } from './context';
import { createRequestHandler } from './http/server';
import { routes } from './routes';

export type { BackendOptions } from './context';
export { optionsFromEnvironment } from './environment';
export type { Fault } from './faults/faults';

export interface RunningBackend {
  /** Where it answers, without a slash at the end. */
  url: string;
  close(): Promise<void>;
}

/** Another program already listens on the port that the backend was to use. */
export class PortTakenError extends Error {
  override name = 'PortTakenError';

  constructor(readonly port: number) {
    super(`Port ${port} is taken by another program.`);
  }
}

/** Starts the backend; port 0 takes any free one. */
export async function startBackend(options: BackendOptions = {}): Promise<RunningBackend> {
  const { port = 8080, host = '127.0.0.1', webDir } = options;
  const context = createContext(options, createChatModel(options));
  const calls = new Calls(context);
  const rooms = openRooms(calls);
  const server = createServer(
    createRequestHandler({
      context,
      routes: routes(context, calls),
      webDir: webDir && resolve(webDir),
    }),
  );
  server.on('upgrade', rooms.upgrade);

  try {
    await new Promise<void>((listening, failed) => {
      server.once('error', failed);
      server.listen(port, host, listening);
    });
  } catch (error) {
    context.db.close();
    throw (error as NodeJS.ErrnoException).code === 'EADDRINUSE' ? new PortTakenError(port) : error;
  }

  // Not before: where the port is taken, that may be by a backend at work with the same data.
  tidyCommunities(context);
  resumeCompletions(context);

  const shownHost =
    host === '127.0.0.1' || host === '0.0.0.0' || host === '::' ? 'localhost' : host;
  return {
    url: `http://${shownHost}:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((closed) => {
        // Otherwise the server waits for ever for the web sockets to end.
        calls.close();
        rooms.close();
        server.close(() => {
          context.db.close();
          closed();
        });
        server.closeAllConnections();
      }),
  };
}
