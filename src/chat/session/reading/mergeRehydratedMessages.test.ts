import { getServerTime } from '@/core/api/serverTime';
import * as connection from '@/store/db/connection';
import { createUserTextMessage } from '@/store/sync/testing';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

it.each([
  ['is shown as being recognized until the database is open', false, 0, 'recognizing'],
  ['is shown as an ordinary image once the database is open', true, 0, undefined],
  ['is shown as failed if it is old', false, 120_000, 'failed'],
])('an image from the server %s', (_, isInService, age, status) => {
  jest.spyOn(connection, 'isDatabaseInitialized').mockReturnValue(isInService);
  const picture = { type: 'user_image', qiniuUrl: 'a.jpg', imageUri: 'a.jpg' };
  const message = createUserTextMessage('m', {
    content: JSON.stringify({ ...picture, status: 'recognizing' }),
    createdAt: getServerTime() - age,
    syncStatus: 'synced',
  });
  const [shown] = mergeRehydratedMessages([], [message]);
  expect(JSON.parse(shown!.content).status).toBe(status);
});

it("replaces the server's copy of an image by the database's, even if that has a lower version", () => {
  const inService = jest.spyOn(connection, 'isDatabaseInitialized').mockReturnValue(false);
  const show = (status: string, version: number) =>
    createUserTextMessage('m', {
      content: JSON.stringify({ type: 'user_image', qiniuUrl: 'a.jpg', imageUri: 'b', status }),
      createdAt: getServerTime(),
      syncStatus: 'pending',
      version,
    });
  const early = mergeRehydratedMessages([], [show('recognizing', 5)]);
  inService.mockReturnValue(true);
  const [shown] = mergeRehydratedMessages(early, [show('recognizing', 4)]);
  expect(JSON.parse(shown!.content).status).toBe('failed');
});
