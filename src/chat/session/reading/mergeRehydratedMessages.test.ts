import { getServerTime } from '@/core/api/serverTime';
import * as connection from '@/store/db/connection';
import { userText } from '@/store/sync/testing';
import { mergeRehydratedMessages } from './mergeRehydratedMessages';

it.each([
  ['is still being looked at until the database is there', false, 0, 'recognizing'],
  ['of another device is a picture like any other after that', true, 0, undefined],
  ['is not waited for without end', false, 120_000, 'failed'],
])('a new picture that only the server has shown %s', (_, isInService, age, status) => {
  jest.spyOn(connection, 'isDatabaseInitialized').mockReturnValue(isInService);
  const picture = { type: 'user_image', qiniuUrl: 'a.jpg', imageUri: 'a.jpg' };
  const message = userText('m', {
    content: JSON.stringify({ ...picture, status: 'recognizing' }),
    createdAt: getServerTime() - age,
    syncStatus: 'synced',
  });
  const [shown] = mergeRehydratedMessages([], [message]);
  expect(JSON.parse(shown!.content).status).toBe(status);
});

it('gives way to what the database knows, also when a change of it waited there', () => {
  const inService = jest.spyOn(connection, 'isDatabaseInitialized').mockReturnValue(false);
  const show = (status: string, version: number) =>
    userText('m', {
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
