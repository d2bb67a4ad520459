import { MomentImageUnderstandStatus as Status, type MomentItem } from '@/model';
import { toLikeId } from './cloudCopy';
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

test('likes and comments of both devices stand under the one moment', () => {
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
])('of a picture that is "%s" here and "%s" there, the second holds', (early, late) => {
  const local = moment({ image: 'a.jpg', imageUnderstandStatus: early });
  const done = moment({ image: 'https://a', imageUnderstandStatus: late });
  for (const sides of [[local, done] as const, [done, local] as const]) {
    const [merged] = mergeMoments([sides[0]], [sides[1]], () => true);
    expect(merged).toMatchObject({ image: 'https://a', imageUnderstandStatus: late });
  }
});
