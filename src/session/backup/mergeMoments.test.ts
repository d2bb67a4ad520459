import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { toLikeId } from './cloudSyncRecord';
import { mergeMoments } from './mergeMoments';

const moment = (changes: Partial<MomentItem>): MomentItem => ({
  id: 'm',
  userId: 'anna',
  content: '',
  createdAt: 1,
  likes: [],
  comments: [],
  visibility: 'public',
  ...changes,
});
const comment = (id: string, createdAt: number) => ({ id, userId: 'noa', content: id, createdAt });

test('merges the likes and comments of both devices', () => {
  const [merged, ...others] = mergeMoments(
    [
      moment({
        likes: ['noa', 'kit', 'unliked'],
        comments: [comment('both', 1), comment('phone', 4)],
      }),
    ],
    [
      moment({
        likes: ['noa', 'theo'],
        comments: [comment('deleted', 0), comment('both', 1), comment('browser', 3)],
      }),
    ],
    (id) => ['m', 'both', 'deleted', toLikeId('m', 'unliked')].includes(id),
  );
  expect(others).toEqual([]);
  expect(merged!.likes).toEqual(['noa', 'kit', 'theo']);
  expect(merged!.comments.map(({ id }) => id)).toEqual(['both', 'browser', 'phone']);
});

test.each([
  [Status.PENDING, Status.SUCCESS],
  [Status.FAILED, Status.SUCCESS],
  [Status.PENDING, Status.REJECTED],
])(
  'if the image status is "%s" on one side and "%s" on the other, the second one wins',
  (lessFinalStatus, moreFinalStatus) => {
    const local = moment({ image: 'a.jpg', imageUnderstandStatus: lessFinalStatus });
    const remote = moment({ image: 'https://a', imageUnderstandStatus: moreFinalStatus });
    for (const sides of [[local, remote] as const, [remote, local] as const]) {
      const [merged] = mergeMoments([sides[0]], [sides[1]], () => true);
      expect(merged).toMatchObject({ image: 'https://a', imageUnderstandStatus: moreFinalStatus });
    }
  },
);
