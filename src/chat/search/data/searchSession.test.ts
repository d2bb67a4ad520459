import { enterSearch, getSearchSessionId, leaveSearch } from './searchSession';

const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('the next search screen continues the session, but leaving the search ends it', async () => {
  const first = enterSearch();
  leaveSearch();
  expect(enterSearch()).toBe(first);
  // The next search screen may open before the previous one has closed.
  enterSearch();
  leaveSearch();
  await nextTick();
  expect(getSearchSessionId()).toBe(first);

  leaveSearch();
  await nextTick();
  expect(getSearchSessionId()).toBe('');
  expect(enterSearch()).not.toBe(first);
});
