import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { resolve } from 'node:path';
import { createChatModel } from './ai/chatModel';
import { restartInterruptedAiJobs } from './ai/completions';
import { ActiveCalls } from './calls/ActiveCalls';
import { createCallRoomServer } from './calls/roomServer';
import { markInterruptedAiPostsAsFailed } from './community/communities';
import { createBackendContext } from './context';
import type { BackendOptions } from './context';
import { createRequestHandler } from './http/server';
import { listenOnPort } from './port';
import { createRoutes } from './createRoutes';

export type { BackendOptions } from './context';
export { readOptionsFromEnvironment } from './environment';
export type { SimulatedFault } from './faults/faults';
export { checkPortIsFree, PortTakenError } from './port';

export interface RunningBackend {
  /** The address of the backend, without a slash at the end. */
  url: string;
  close(): Promise<void>;
}

/** Starts the backend. Port 0 selects any free port. */
export async function startBackend(options: BackendOptions = {}): Promise<RunningBackend> {
  const { host = '127.0.0.1', webDir } = options;
  const context = createBackendContext(options, createChatModel(options));
  const calls = new ActiveCalls(context);
  const roomServer = createCallRoomServer(calls);
  const server = createServer(
    createRequestHandler({
      context,
      routes: createRoutes(context, calls),
      webDir: webDir && resolve(webDir),
    }),
  );
  server.on('upgrade', roomServer.upgrade);

  try {
    await listenOnPort(server, options);
  } catch (error) {
    context.db.close();
    throw error;
  }

  // Run these steps only after `listenOnPort`. If the port is taken, another backend may be running
  // the jobs that these steps would mark as failed or start again.
  markInterruptedAiPostsAsFailed(context);
  restartInterruptedAiJobs(context);

  const shownHost =
    host === '127.0.0.1' || host === '0.0.0.0' || host === '::' ? 'localhost' : host;
  return {
    url: `http://${shownHost}:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((closed) => {
        // The server waits until all web sockets are closed, so close them first.
        calls.close();
        roomServer.close();
        server.close(() => {
          context.db.close();
          closed();
        });
        server.closeAllConnections();
      }),
  };
}
