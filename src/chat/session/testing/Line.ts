import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';

/** A number from 0 up to 1, the same ones for the same seed. */
export type Random = () => number;

/** What happens to a request on its way. */
type Fate = 'arrives' | 'is lost' | 'loses its answer';

/** The line between one device and the backend: it is slow, it breaks, and it loses answers. */
export class Line {
  isUp = true;
  isSlow = true;
  /** How many of ten requests get no answer. */
  lossRate = 0;
  private requestCount = 0;
  private underWay = 0;
  private server?: Server;

  constructor(
    private readonly backendUrl: string,
    private readonly random: Random,
  ) {}

  async open(): Promise<string> {
    const server = createServer((request, response) => void this.carry(request, response));
    this.server = server;
    await new Promise<void>((resolve) => void server.listen(0, '127.0.0.1', resolve));
    return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  }

  close(): void {
    this.server?.close();
    this.server?.closeAllConnections();
  }

  /** Waits until the device has asked for nothing during a few moments. */
  async rest(): Promise<void> {
    for (let quiet = 0; quiet < 3; quiet += 1) {
      const before = this.requestCount;
      await new Promise((resolve) => setTimeout(resolve, 1));
      if (this.requestCount !== before || this.underWay > 0) quiet = -1;
    }
  }

  private async carry(request: IncomingMessage, response: ServerResponse): Promise<void> {
    this.requestCount += 1;
    this.underWay += 1;
    try {
      const chunks: Buffer[] = [];
      for await (const chunk of request) chunks.push(chunk as Buffer);
      await this.dawdle();
      const fate = this.chooseFate();
      if (fate === 'is lost') return breakOff(request, response);
      const reply = await fetch(this.backendUrl + request.url, {
        method: request.method,
        // On a busy machine the backend has closed a connection that was kept, and seems to be open.
        headers: { ...headersOf(request), connection: 'close' },
        body: chunks.length ? Buffer.concat(chunks) : undefined,
      });
      const body = Buffer.from(await reply.arrayBuffer());
      await this.dawdle();
      if (fate === 'loses its answer' || !this.isUp) return breakOff(request, response);
      const headers = [...reply.headers].filter(([name]) => !HOP_HEADERS.includes(name));
      response.writeHead(reply.status, Object.fromEntries(headers)).end(body);
    } finally {
      this.underWay -= 1;
    }
  }

  private chooseFate(): Fate {
    if (!this.isUp) return 'is lost';
    if (this.random() * 10 >= this.lossRate) return 'arrives';
    return this.random() < 0.5 ? 'is lost' : 'loses its answer';
  }

  /** Answers overtake each other. */
  private async dawdle(): Promise<void> {
    const pause = this.isSlow && this.random() < 0.3 ? 30 * this.random() ** 3 : 0;
    if (pause) await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

const HOP_HEADERS = ['connection', 'content-length', 'content-encoding', 'transfer-encoding'];

const headersOf = ({ headers }: IncomingMessage): Record<string, string> =>
  Object.fromEntries(
    Object.entries(headers)
      .filter(([name]) => name !== 'host' && !HOP_HEADERS.includes(name))
      .map(([name, value]) => [name, String(value)]),
  );

/** The app asks again by itself, and after a pause, when a read gets no answer at all. */
function breakOff({ method, socket }: IncomingMessage, response: ServerResponse): void {
  if (method === 'GET') response.writeHead(503).end();
  else socket.destroy();
}
