import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import { MessageRepository } from '@/store';
import { ChatServer, openChat, startChatAccount } from '../testing';
import { takeGifts } from './takeGifts';

jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
// The phones' preset gives every message the same id.
jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));

const purchase = (orderId: string, count: number, contactId = 'chat'): GiftParams => ({
  contactId,
  orderId,
  message: 'for you',
  items: Array.from({ length: count }, () => ({
    ...{ id: 'heart', code: 'heart', name: 'Heart' },
    ...{ quantity: 1, price: 5 },
  })),
});

it('takes all that was bought before the chat was open, in few requests and with one answer', async () => {
  const server = new ChatServer();
  await startChatAccount();
  const bought = [purchase('o1', 1), purchase('o2', 3, 'closed'), purchase('o3', 99)];
  bought.forEach((gifts) => store.set(giftParamsAtom, gifts));
  const chat = openChat();
  const handleGenerate = jest.fn();
  const contact = { id: 'chat', name: 'Mia' };
  await takeGifts({ chat, contact, handleGenerate } as never);

  const { messages } = chat.getView();
  const orders = messages.map(({ content }) => JSON.parse(content).orderId);
  expect(orders).toEqual(['o1', ...Array<string>(99).fill('o3')]);
  expect(handleGenerate).toHaveBeenCalledTimes(1);
  expect(store.get(giftParamsAtom)).toBeNull();

  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(new Set(server.arrivedIds)).toEqual(new Set(messages.map(({ id }) => id)));
  expect(await MessageRepository.getPendingCount('chat')).toBe(0);
  expect(server.requests.filter(({ method }) => method !== 'GET').length).toBeLessThan(5);
});
