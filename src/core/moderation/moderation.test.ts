import { apiClient } from '../api';
import { abortAllRunningTasksOfSession } from '../events';
import { checkText, reviewContent } from '.';

jest.mock('../api', () => ({ apiClient: { post: jest.fn() } }));
const post = jest.mocked(apiClient.post);

test.each([
  ['CHAT_INPUT', 'chat'],
  ['PERSONA_INPUT', 'persona'],
  ['NICKNAME_INPUT', 'nickname'],
  ['chat', 'chat'],
] as const)('a text of the scene %s is sent with the scene "%s"', async (scene, sent) => {
  post.mockResolvedValueOnce({ isApproved: true });
  await checkText('hello', scene);
  const request = { text: 'hello', groupId: 'ombrin_v1', scene: sent };
  expect(post).toHaveBeenLastCalledWith('/v1/ai/text/check', request, undefined);
});

test('a failed check approves no text', async () => {
  post.mockRejectedValue(new Error('offline'));
  await expect(checkText('hello', 'CHAT_INPUT')).rejects.toThrow('offline');
  await expect(reviewContent('hello')).rejects.toThrow('offline');
});

test('a check without a response is sent again, unless the session has ended', async () => {
  jest.useFakeTimers();
  post.mockReset().mockReturnValueOnce(new Promise(() => undefined));
  post.mockResolvedValueOnce({ isApproved: true });
  const checking = checkText('hello', 'CHAT_INPUT');
  await jest.advanceTimersByTimeAsync(10_000);
  await expect(checking).resolves.toEqual({ isApproved: true });

  let failFirst = (_error: Error) => {};
  let finishSecond = (_response: object) => {};
  post.mockReturnValueOnce(new Promise((_, reject) => (failFirst = reject)));
  post.mockReturnValueOnce(new Promise((resolve) => (finishSecond = resolve)));
  const checkingAfterFailure = checkText('hello', 'CHAT_INPUT');
  await jest.advanceTimersByTimeAsync(10_000);
  failFirst(new Error('connection lost'));
  await jest.advanceTimersByTimeAsync(1000);
  finishSecond({ isApproved: true });
  await expect(checkingAfterFailure).resolves.toEqual({ isApproved: true });

  post.mockReset().mockReturnValue(new Promise(() => undefined));
  void checkText('hello', 'CHAT_INPUT');
  abortAllRunningTasksOfSession();
  await jest.advanceTimersByTimeAsync(10_000);
  expect(post).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
