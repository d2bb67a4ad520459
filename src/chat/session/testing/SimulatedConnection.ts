import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

/** A random number generator. Returns a number from 0 up to, but not including, 1. */
export type RandomNumberGenerator = () => number;

/** What happens to a request: it succeeds, it never arrives, or its response is lost. */
type RequestFate = 'arrives' | 'is lost' | 'loses its response';

/**
 * The simulated network between a device and the server, with delays, outages and lost responses.
 */
export class SimulatedConnection {
  isUp = true;
  isSlow = true;
  /** The probability that a request or its response is lost, in tenths (0 to 10). */
  lossRate = 0;
  private requestCount = 0;
  private pendingCount = 0;
  private server?: Server;

  constructor(
    private readonly backendUrl: string,
    private readonly random: RandomNumberGenerator,
  ) {}

  async open(): Promise<string> {
    const server = createServer((request, response) => void this.forward(request, response));
    this.server = server;
    await new Promise<void>((resolve) => void server.listen(0, '127.0.0.1', resolve));
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  }

  close(): void {
    this.server?.close();
    this.server?.closeAllConnections();
  }

  /** Waits until the device has sent no request for a short time. */
  async waitUntilIdle(): Promise<void> {
    for (let quiet = 0; quiet < 3; quiet += 1) {
      const before = this.requestCount;
      await new Promise((resolve) => setTimeout(resolve, 1));
      if (this.requestCount !== before || this.pendingCount > 0) quiet = -1;
    }
  }

  private async forward(request: IncomingMessage, response: ServerResponse): Promise<void> {
    this.requestCount += 1;
    this.pendingCount += 1;
    try {
      const chunks: Buffer[] = [];
      for await (const chunk of request) chunks.push(chunk as Buffer);
      await this.delayRandomly();
      const fate = this.chooseFate();
      if (fate === 'is lost') return endWithoutResponse(request, response);
      const reply = await fetch(this.backendUrl + request.url, {
        method: request.method,
        // Close the connection after each request. On a busy machine, the server may otherwise
        // close a reused connection just before the next request.
        headers: { ...getHeadersToForward(request), connection: 'close' },
        body: chunks.length ? Buffer.concat(chunks) : undefined,
      });
      const body = Buffer.from(await reply.arrayBuffer());
      await this.delayRandomly();
      if (fate === 'loses its response' || !this.isUp) return endWithoutResponse(request, response);
      const headers = [...reply.headers].filter(([name]) => !HEADERS_NOT_FORWARDED.includes(name));
      response.writeHead(reply.status, Object.fromEntries(headers)).end(body);
    } finally {
      this.pendingCount -= 1;
    }
  }

  private chooseFate(): RequestFate {
    if (!this.isUp) return 'is lost';
    if (this.random() * 10 >= this.lossRate) return 'arrives';
    return this.random() < 0.5 ? 'is lost' : 'loses its response';
  }

  /** Waits for a random time, so that responses arrive out of order. */
  private async delayRandomly(): Promise<void> {
    const pause = this.isSlow && this.random() < 0.3 ? 30 * this.random() ** 3 : 0;
    if (pause) await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

const HEADERS_NOT_FORWARDED = [
  'connection',
  'content-length',
  'content-encoding',
  'transfer-encoding',
];

const getHeadersToForward = ({ headers }: IncomingMessage): Record<string, string> =>
  Object.fromEntries(
    Object.entries(headers)
      .filter(([name]) => name !== 'host' && !HEADERS_NOT_FORWARDED.includes(name))
      .map(([name, value]) => [name, String(value)]),
  );

/**
 * Ends a request without a response, as if the connection was lost. GET requests get the status 503
 * instead, because the API client would otherwise retry them after a delay.
 */
function endWithoutResponse({ method, socket }: IncomingMessage, response: ServerResponse): void {
  if (method === 'GET') response.writeHead(503).end();
  else socket.destroy();
}
