import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { WebSocket } from 'ws';
import type { CALL_ROOM_PATH, CallMessageFromServer } from '@/platform/call-room/protocol';
import { getOrigin } from '../http/apiRequest';
import { isFromOtherMachine } from '../http/crossOrigin';
import type { ActiveCalls } from './ActiveCalls';
import { parseCallMessageFromApp } from './parseMessages';

const CALL_ROOM_URL_PATH: typeof CALL_ROOM_PATH = '/v1/ai-conversation/room';
const MAX_MESSAGE_BYTES = 64 * 1024;
/** Timeout for the first message of a connection. */
const JOIN_REQUEST_TIMEOUT_MS = 10_000;

export function createCallRoomServer(calls: ActiveCalls) {
  const server = new WebSocketServer({ noServer: true, maxPayload: MAX_MESSAGE_BYTES });

  server.on('connection', (socket: WebSocket, request: IncomingMessage) => {
    // Invalid data from a client closes only that client's socket. Without this listener, the error
    // would end the process.
    socket.on('error', () => {});
    const timeout = setTimeout(() => socket.terminate(), JOIN_REQUEST_TIMEOUT_MS);
    socket.once('close', () => clearTimeout(timeout));
    socket.once('message', (data) => {
      clearTimeout(timeout);
      const message = parseCallMessageFromApp(String(data));
      const call = message?.type === 'enter' && calls.findByCredentials(message);
      if (call) return call.enter(socket, getOrigin(request), message.received);
      socket.send(JSON.stringify({ type: 'refused', code: -1 } satisfies CallMessageFromServer));
      socket.close();
    });
  });

  return {
    /** Handles an HTTP request to upgrade the connection to a WebSocket. */
    upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): void {
      const isRoom = request.url?.split('?')[0] === CALL_ROOM_URL_PATH;
      if (!isRoom || isFromOtherMachine(request)) {
        // Node does not handle errors of connections that request a WebSocket upgrade, and an
        // unhandled error would end the process.
        connection.on('error', () => connection.destroy());
        const status = isRoom ? '403 Forbidden' : '404 Not Found';
        return void connection.end(`HTTP/1.1 ${status}\r\n\r\n`);
      }
      server.handleUpgrade(request, connection, head, (socket) =>
        server.emit('connection', socket, request),
      );
    },
    close: () => server.clients.forEach((socket) => socket.terminate()),
  };
}
