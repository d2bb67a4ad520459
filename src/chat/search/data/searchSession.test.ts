import { enterSearch, getSearchSessionId, leaveSearch } from './searchSession';

const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('a step to the next search screen keeps the session, a chat in between ends it', async () => {
  const first = enterSearch();
  leaveSearch();
  expect(enterSearch()).toBe(first);
  // The next screen may also come before the other one has gone.
  enterSearch();
  leaveSearch();
  await nextTick();
  expect(getSearchSessionId()).toBe(first);

  leaveSearch();
  await nextTick();
  expect(getSearchSessionId()).toBe('');
  expect(enterSearch()).not.toBe(first);
});
