import { Buffer } from 'node:buffer';
import { request } from './device/request';
import type { User } from './User';

/** Asks the backend directly, beside the app; with a body, it is told something. */
export async function askBackend<T>(
  { backendUrl }: User,
  address: string,
  body?: object,
): Promise<T> {
  const { reply } = request({
    method: body ? 'POST' : 'GET',
    url: backendUrl + address,
    headers: [['content-type', 'application/json']],
    body: body && Buffer.from(JSON.stringify(body)),
  });
  const { status, body: answer } = await reply;
  if (status >= 300) throw new Error(`The backend answers ${status} to ${address}`);
  return JSON.parse(answer.toString() || 'null') as T;
}
