import { updateServerClockOffset } from '@/core/api/serverTime';
import { atomStore, momentsAtom, momentsNotificationsAtom } from '@/core/state';
import type { MomentItem } from '@/model';
import { processReflection } from './momentReactions';

const MOMENT: MomentItem = {
  id: 'm',
  userId: 'anna',
  content: 'First snow',
  createdAt: 1,
  likes: [],
  comments: [{ id: 'c', userId: 'anna', content: 'So quiet', createdAt: 2 }],
  visibility: 'public',
};

beforeEach(() => {
  atomStore.set(momentsAtom, [MOMENT]);
  atomStore.set(momentsNotificationsAtom, []);
});

const comment = (fields: object) => ({ type: 'wx_comment', id: 'm', ...fields });
const getComments = () => atomStore.get(momentsAtom)[0]!.comments.slice(1);

test.each([
  ['c', 'c'],
  // Some models write the moment's id instead of a comment's id, or no id at all.
  ['m', undefined],
  ['null', undefined],
])('a comment with reply_to "%s" is added to the moment', (reply_to, replyTo) => {
  processReflection([comment({ comment_content: ' Lovely ', reply_to })], 'noa');
  expect(getComments()).toMatchObject([{ userId: 'noa', content: 'Lovely', replyTo }]);
});

test('ignores likes of unknown moments, and empty comments', () => {
  const odd = [{ type: 'wx_like', id: 'gone' }, comment({ comment_content: ' ' }), comment({})];
  processReflection(odd, 'noa');
  expect(atomStore.get(momentsAtom)).toEqual([MOMENT]);
  expect(atomStore.get(momentsNotificationsAtom)).toEqual([]);
});

test("a comment gets the server's time, not the device's", () => {
  const now = Date.now() + 600_000;
  const answer = { headers: { 'x-server-time': now }, config: { sentAt: Date.now() } };
  updateServerClockOffset(answer as never);
  processReflection([comment({ comment_content: 'Lovely' })], 'noa');
  expect(getComments()[0]!.createdAt).toBeGreaterThan(now - 1000);
});
