import { atomStore, momentDraftAtom, momentsAtom } from '@/core/state';
import type { MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { postMomentLock } from '../store/momentDraft';
import { openFailedMomentAsDraft } from './openFailedMomentAsDraft';

const mockPush = jest.fn();
jest.mock('expo-router', () => ({ router: { push: (path: string) => mockPush(path) } }));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));

const failed = { id: 'm', content: 'First snow', visibility: 'public' } as MomentItem;

test('asks the user before it replaces an existing draft', () => {
  const waiting = { content: 'Not yet', image: null, visibility: 'public' } as const;
  atomStore.set(momentsAtom, [failed]);
  atomStore.set(momentDraftAtom, waiting);
  openFailedMomentAsDraft(failed);
  expect(atomStore.get(momentDraftAtom)).toEqual(waiting);
  expect(atomStore.get(momentsAtom)).toEqual([failed]);

  const [, replace] = jest.mocked(showAlert).mock.calls[0]![2]!;
  replace!.onPress!();
  expect(atomStore.get(momentDraftAtom)).toMatchObject({ content: 'First snow' });
  expect(atomStore.get(momentsAtom)).toEqual([]);
  expect(mockPush).toHaveBeenCalledWith('/moments/create');
});

test('does not replace a draft that is being posted', async () => {
  const posted = { content: 'Sunset', image: 'sunset.jpg', visibility: 'public' } as const;
  atomStore.set(momentsAtom, [failed]);
  atomStore.set(momentDraftAtom, posted);
  jest.mocked(showAlert).mockClear();
  await postMomentLock.run(async () => openFailedMomentAsDraft(failed));
  expect(showAlert).not.toHaveBeenCalled();
  expect(atomStore.get(momentDraftAtom)).toEqual(posted);
  expect(atomStore.get(momentsAtom)).toEqual([failed]);
});
