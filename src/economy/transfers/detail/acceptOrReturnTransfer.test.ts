/** @jest-environment node */
import {
  startTestBackend,
  type TestBackend,
  type TestClient,
} from '../../../../backend/testing/testBackend';
import { apiClient } from '@/core/api';
import { http } from '@/core/api/http';
import { storeTokens } from '@/core/api/tokens';
import { atomStore, transferParamsAtom } from '@/core/state';
import type { LocalMessage, TransferMessageContent } from '@/model';
import { acceptOrReturnTransfer } from './acceptOrReturnTransfer';

jest.mock('@/platform/toast', () => ({ toast: jest.fn() }));
jest.mock('expo-router', () => ({ usePathname: () => '/' }));
jest.mock('@/platform/ids', () => ({ createId: jest.requireActual('node:crypto').randomUUID }));
jest.mock('@/core/i18n/setWebPageLanguage', () => ({ setWebPageLanguage: () => undefined }));
jest.mock('@/platform/lazy-import', () => ({
  importCodeChunkWithRetry: (read: () => unknown) => read(),
}));
jest.mock('@/platform/tab-lock', () => jest.requireActual('@/platform/tab-lock/index.native'));

const createdAt = Date.now();
const transfer: TransferMessageContent = {
  type: 'transfer',
  id: 'money',
  amount: 888,
  note: '',
  transferRoleId: 'noa',
  receiverRoleId: 'user',
  status: 'pending',
  transferTime: createdAt,
};
const message: LocalMessage = {
  id: 'm',
  role: 'assistant',
  createdAt,
  content: JSON.stringify(transfer),
};

let backend: TestBackend;
let client: TestClient;
let cid: string;

beforeAll(async () => {
  backend = await startTestBackend();
  client = await backend.signIn('receiver@example.com');
  apiClient.setEnv(backend.url);
  http.defaults.adapter = 'fetch';
  storeTokens({ accessToken: client.tokens.access, refreshToken: client.tokens.refresh });
  const [chat] = (await client.call('POST', '/v1/chat/sync/conversations/batch-import', {})).body
    .results;
  cid = chat.cid;
  const sent = { clientMessageId: 'm', clientMessageTs: createdAt, content: transfer };
  const messages = [{ ...sent, senderId: chat.botId, senderType: 'BOT' }];
  await client.call('POST', '/v1/chat/sync/messages/batch-import', { cid, messages });
});
afterAll(() => backend.stop());

const readTransferUpdate = () => {
  const params = atomStore.get(transferParamsAtom);
  const { content = '{}' } = params?.updatedOriginalMessage ?? {};
  return [params?.transferAction.status, JSON.parse(content).status, params?.skipServerSync];
};

it('the first answer to a transfer counts, even if another device tries to change it', async () => {
  expect(await acceptOrReturnTransfer({ cid }, message, transfer, 'received')).toBe('posted');
  expect(readTransferUpdate()).toEqual(['received', 'received', undefined]);

  const content = atomStore.get(transferParamsAtom)!.transferAction;
  const edit = { cid, clientMessageId: 'm', content };
  await client.call('PUT', '/v1/chat/messages/manage/edit', edit);
  expect(await acceptOrReturnTransfer({ cid }, message, transfer, 'rejected')).toBe(
    'alreadyDecided',
  );
  expect(readTransferUpdate()).toEqual(['received', 'received', true]);
});

it('a transfer without a status can still be answered', async () => {
  const { status: _status, ...openTransfer } = transfer;
  const request = jest.spyOn(apiClient, 'get');
  request.mockResolvedValueOnce({ messages: [{ clientMessageId: 'm', content: openTransfer }] });
  expect(await acceptOrReturnTransfer({ cid }, message, openTransfer, 'received')).toBe('posted');
  request.mockRestore();
});

it('a transfer can be answered while the server cannot be reached', async () => {
  apiClient.setEnv('http://127.0.0.1:1');
  expect(await acceptOrReturnTransfer({ cid }, message, transfer, 'rejected')).toBe('posted');
  expect(readTransferUpdate()).toEqual(['rejected', 'rejected', undefined]);
});
