import { apiPath } from './apiPath';

test('an id cannot lead to another path', () => {
  expect(apiPath`/v1/bot/${'../a?b#c'}/chats/${7}`).toBe('/v1/bot/..%2Fa%3Fb%23c/chats/7');
  for (const id of ['.', '..']) expect(() => apiPath`/v1/bot/${id}`).toThrow();
});
