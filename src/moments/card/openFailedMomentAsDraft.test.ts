import { momentDraftAtom, momentsAtom, store } from '@/core/state';
import type { MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { momentPostingTask } from '../store/momentDraft';
import { openFailedMomentAsDraft } from './openFailedMomentAsDraft';

const mockPush = jest.fn();
jest.mock('expo-router', () => ({ router: { push: (path: string) => mockPush(path) } }));
jest.mock('@/platform/alert', () => ({ showAlert: jest.fn() }));

const failed = { id: 'm', content: 'First snow', visibility: 'public' } as MomentItem;

test('asks the user before it replaces an existing draft', () => {
  const waiting = { content: 'Not yet', image: null, visibility: 'public' } as const;
  store.set(momentsAtom, [failed]);
  store.set(momentDraftAtom, waiting);
  openFailedMomentAsDraft(failed);
  expect(store.get(momentDraftAtom)).toEqual(waiting);
  expect(store.get(momentsAtom)).toEqual([failed]);

  const [, replace] = jest.mocked(showAlert).mock.calls[0]![2]!;
  replace!.onPress!();
  expect(store.get(momentDraftAtom)).toMatchObject({ content: 'First snow' });
  expect(store.get(momentsAtom)).toEqual([]);
  expect(mockPush).toHaveBeenCalledWith('/moments/create');
});

test('does not replace a draft that is being posted', async () => {
  const posted = { content: 'Sunset', image: 'sunset.jpg', visibility: 'public' } as const;
  store.set(momentsAtom, [failed]);
  store.set(momentDraftAtom, posted);
  jest.mocked(showAlert).mockClear();
  await momentPostingTask.run(async () => openFailedMomentAsDraft(failed));
  expect(showAlert).not.toHaveBeenCalled();
  expect(store.get(momentDraftAtom)).toEqual(posted);
  expect(store.get(momentsAtom)).toEqual([failed]);
});
