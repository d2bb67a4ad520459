import { atomStore, favoritesAtom, resetAll } from '@/core/state';
import type { FetchedBackendMessage } from '../serverTypes';
import { signInTestUser } from '../testing';
import { storeServerMessagePage } from './storeServerMessagePage';

jest.mock('@/platform/toast', () => ({}));

it('adds no favourites for the next user if the user signs out meanwhile', async () => {
  await signInTestUser();
  const message = {
    clientMessageId: 'm',
    clientMessageTs: 1,
    senderType: 'USER',
    content: { type: 'text', content: 'x' },
    isFavorited: true,
  } as FetchedBackendMessage;
  const page = { messages: [message], changedIds: new Set<string>() };
  const storing = storeServerMessagePage({ chatId: 'chat', cid: 'cid-chat' }, page);
  expect(atomStore.get(favoritesAtom)).toHaveLength(1);
  resetAll();
  await storing;
  expect(atomStore.get(favoritesAtom)).toEqual([]);
});
