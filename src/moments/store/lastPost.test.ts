import { momentDraftAtom, momentsAtom, resetAll, store } from '@/core/state';
import { readStoredAgain } from '@/core/state/persistedAtom';
import type { MomentItem } from '@/model';
import type { fakeDisk } from '@/platform/durable-storage/testing';
import { storeSession } from '@/session/testing';
import { keepPost, restoreLostPost } from './lastPost';
import { addMoment } from './momentList';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/platform/durable-storage', () => {
  const disk = jest.requireActual('@/platform/durable-storage/testing').fakeDisk();
  return { ...jest.requireActual('@/platform/durable-storage'), ...disk };
});
const disk = jest.requireMock<ReturnType<typeof fakeDisk>>('@/platform/durable-storage');

const post = { id: 'm', userId: 'anna', content: 'First snow' } as MomentItem;

test('a post outlives a crash that follows at once, for its own author', async () => {
  storeSession('anna');
  const draft = { content: 'First snow ', image: null, visibility: 'public' } as const;
  store.set(momentDraftAtom, draft);
  disk.flush();
  store.set(momentDraftAtom, null);
  addMoment(post);
  await keepPost(post);
  disk.crash();
  ['moments', 'moment_draft'].forEach(readStoredAgain);
  expect(store.get(momentsAtom)).toEqual([]);

  storeSession('ben');
  await restoreLostPost();
  expect(store.get(momentsAtom)).toEqual([]);

  storeSession('anna');
  for (let start = 0; start < 2; start += 1) await restoreLostPost();
  expect(store.get(momentsAtom)).toEqual([post]);
  expect(store.get(momentDraftAtom)).toBeNull();
});

test('who has to sign in anew after the crash finds it too, until they delete it', async () => {
  storeSession('anna');
  disk.flush();
  await keepPost(post);
  disk.crash();
  resetAll();
  await restoreLostPost();
  expect(store.get(momentsAtom)).toEqual([post]);

  store.set(momentsAtom, []);
  await restoreLostPost();
  expect(store.get(momentsAtom)).toEqual([]);
});
