import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer } from 'ws';
import type { WebSocket } from 'ws';
import type { FromRoom, ROOM_PATH } from '@/platform/call-room/wire';
import { getOrigin } from '../http/apiRequest';
import { isForeign } from '../http/crossOrigin';
import type { Calls } from './Calls';
import { readRoomMessage } from './readMessage';

const path: typeof ROOM_PATH = '/v1/ai-conversation/room';
const largestMessage = 64 * 1024;
/** For the first message. */
const patienceMs = 10_000;

/** The web sockets through which users hear and speak in their calls. */
export function openRooms(calls: Calls) {
  const server = new WebSocketServer({ noServer: true, maxPayload: largestMessage });

  server.on('connection', (socket: WebSocket, request: IncomingMessage) => {
    // A message that breaks the rules closes the socket, and is nobody else's trouble.
    socket.on('error', () => {});
    const patience = setTimeout(() => socket.terminate(), patienceMs);
    socket.once('close', () => clearTimeout(patience));
    socket.once('message', (data) => {
      clearTimeout(patience);
      const message = readRoomMessage(String(data));
      const call = message?.type === 'enter' && calls.findRoom(message);
      if (call) return call.enter(socket, getOrigin(request), message.received);
      socket.send(JSON.stringify({ type: 'refused', code: -1 } satisfies FromRoom));
      socket.close();
    });
  });

  return {
    /** Takes over a connection that asks for a web socket. */
    upgrade(request: IncomingMessage, connection: Duplex, head: Buffer): void {
      const isRoom = request.url?.split('?')[0] === path;
      if (!isRoom || isForeign(request)) {
        // Nobody else listens for its errors any more.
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
