import { AxiosError, type AxiosResponse } from 'axios';
import { SyncStorage, STORAGE_KEYS, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { createTestDatabase } from '../db/testing';
import type { BackendMessage, MessageUploadResult } from './serverTypes';

type FakeRequest = { method: string; path: string; body: Record<string, unknown> };

/**
 * "down": the request does not reach the server. "lost": the server processes the request, but its
 * response is lost. A number is the HTTP status of an error. Without a value, the server responds
 * normally.
 */
type SimulatedRequestOutcome = 'down' | 'lost' | number | null | undefined;

/**
 * Simulates the server for chat messages. In tests, the methods in `client` replace those of the
 * API client.
 */
export class FakeChatServer {
  readonly requests: FakeRequest[] = [];
  readonly messages = new Map<string, BackendMessage>();
  readonly recalledIds = new Set<string>();
  /** The error message in responses with an error status. */
  errorMessage = 'Refused';
  /** Decides whether and how a request fails. Tests replace this function. */
  getFault: (request: FakeRequest) => SimulatedRequestOutcome = () => null;

  readonly client = {
    getToken: () => 'token',
    get: (path: string, query?: object) => this.answer('GET', path, query),
    post: (path: string, body?: object) => this.answer('POST', path, body),
    put: (path: string, body?: object) => this.answer('PUT', path, body),
    delete: (path: string, options?: { data?: object }) =>
      this.answer('DELETE', path, options?.data),
  };

  /** The ids of all messages on the server, in the order of their arrival. */
  get arrivedIds(): string[] {
    return [...this.messages.keys()];
  }

  countRequests(path: string): number {
    return this.requests.filter((request) => request.path.endsWith(path)).length;
  }

  private async answer(method: string, path: string, body: object = {}): Promise<unknown> {
    const request = { method, path, body: body as FakeRequest['body'] };
    this.requests.push(request);
    const isUnknownMessage =
      path.endsWith('/edit') && !this.messages.has(request.body.clientMessageId as string);
    const fault = this.getFault(request) ?? (isUnknownMessage ? 404 : null);
    if (fault === 'down') throw new AxiosError('Network Error', AxiosError.ERR_NETWORK);
    if (typeof fault === 'number') {
      const response = { status: fault, data: { message: this.errorMessage } } as AxiosResponse;
      throw new AxiosError('Refused', undefined, undefined, undefined, response);
    }
    const reply = this.handle(request);
    if (fault === 'lost') throw new AxiosError('timeout of 60000ms exceeded', 'ECONNABORTED');
    return reply;
  }

  private handle({ path, body }: FakeRequest): unknown {
    const id = body.clientMessageId as string;
    switch (path.split('/').at(-1)) {
      case 'batch-import':
        return { results: (body.messages as BackendMessage[]).map((one) => this.store(one)) };
      case 'batch':
        (body.clientMessageIds as string[]).forEach((deleted) => this.messages.delete(deleted));
        return undefined;
      case 'edit':
        this.messages.get(id)!.content = body.content as BackendMessage['content'];
        return undefined;
      case 'recall':
        this.recalledIds.add(id);
        return undefined;
      default:
        return {};
    }
  }

  private store(message: BackendMessage): MessageUploadResult {
    const id = message.clientMessageId;
    const status = this.messages.has(id) ? 'exists' : 'created';
    if (status === 'created') this.messages.set(id, JSON.parse(JSON.stringify(message)));
    return { clientMessageId: id, messageId: `server-${id}`, status };
  }
}

/**
 * Creates an empty message database, and signs in a user whose chats have conversations on the
 * server.
 */
export async function signInTestUser({
  userId = 'user',
  chatIds = ['chat'],
}: { userId?: string; chatIds?: string[] } = {}): Promise<void> {
  SyncStorage.setItem(STORAGE_KEYS.USER_ID, userId);
  setContacts(() => chatIds.map(createContact));
  await createTestDatabase();
}

export const createContact = (id: string): Contact => ({
  id,
  name: id,
  serverId: `bot-${id}`,
  cid: `cid-${id}`,
});

export const createUserTextMessage = (
  id: string,
  changes: Partial<LocalMessage> = {},
): LocalMessage => ({
  id,
  role: 'user',
  content: `words of ${id}`,
  createdAt: 1,
  ...changes,
});
