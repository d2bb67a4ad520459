import { atomStore, momentDraftAtom, momentsAtom, resetAll } from '@/core/state';
import { reloadPersistedAtom } from '@/core/state/createPersistedAtom';
import type { MomentItem } from '@/model';
import type { createFakeDisk } from '@/platform/durable-storage/testing';
import { storeSession } from '@/session/testing';
import { backUpLatestMoment, restoreLatestMoment } from './latestMomentBackup';
import { addMoment } from './momentList';

jest.mock('expo-router', () => ({ router: {} }));
jest.mock('@/platform/durable-storage', () => {
  const disk = jest.requireActual('@/platform/durable-storage/testing').createFakeDisk();
  return { ...jest.requireActual('@/platform/durable-storage'), ...disk };
});
const disk = jest.requireMock<ReturnType<typeof createFakeDisk>>('@/platform/durable-storage');

const post = { id: 'm', userId: 'anna', content: 'First snow' } as MomentItem;

test('restores a post after an immediate crash, but only for its author', async () => {
  storeSession('anna');
  const draft = { content: 'First snow ', image: null, visibility: 'public' } as const;
  atomStore.set(momentDraftAtom, draft);
  disk.flush();
  atomStore.set(momentDraftAtom, null);
  addMoment(post);
  await backUpLatestMoment(post);
  disk.crash();
  ['moments', 'moment_draft'].forEach(reloadPersistedAtom);
  expect(atomStore.get(momentsAtom)).toEqual([]);

  storeSession('ben');
  await restoreLatestMoment();
  expect(atomStore.get(momentsAtom)).toEqual([]);

  storeSession('anna');
  for (let start = 0; start < 2; start += 1) await restoreLatestMoment();
  expect(atomStore.get(momentsAtom)).toEqual([post]);
  expect(atomStore.get(momentDraftAtom)).toBeNull();
});

test('restores the post also after a new sign-in, but not after it was deleted', async () => {
  storeSession('anna');
  disk.flush();
  await backUpLatestMoment(post);
  disk.crash();
  resetAll();
  await restoreLatestMoment();
  expect(atomStore.get(momentsAtom)).toEqual([post]);

  atomStore.set(momentsAtom, []);
  await restoreLatestMoment();
  expect(atomStore.get(momentsAtom)).toEqual([]);
});
