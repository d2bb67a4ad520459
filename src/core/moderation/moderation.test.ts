import { apiClient } from '../api';
import { checkText, reviewContent } from '.';

jest.mock('../api', () => ({ apiClient: { post: jest.fn() } }));
const post = jest.mocked(apiClient.post);

test.each([
  ['CHAT_INPUT', 'chat'],
  ['PERSONA_INPUT', 'persona'],
  ['NICKNAME_INPUT', 'nickname'],
  ['toString', 'toString'],
])('a text of the scene %s is checked as "%s"', async (scene, sent) => {
  await checkText('hello', scene);
  const request = { text: 'hello', groupId: 'ombrin_v1', scene: sent };
  expect(post).toHaveBeenLastCalledWith('/v1/ai/text/check', request, undefined);
});

test('a check that fails approves nothing', async () => {
  post.mockRejectedValue(new Error('offline'));
  await expect(checkText('hello', 'CHAT_INPUT')).rejects.toThrow('offline');
  await expect(reviewContent('hello')).rejects.toThrow('offline');
});
