import { apiClient } from '../api';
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
  expect(post).toHaveBeenLastCalledWith('/v1/ai/text/check', request, expect.anything());
});

test('a failed check approves no text', async () => {
  post.mockRejectedValue(new Error('offline'));
  await expect(checkText('hello', 'CHAT_INPUT')).rejects.toThrow('offline');
  await expect(reviewContent('hello')).rejects.toThrow('offline');
});
