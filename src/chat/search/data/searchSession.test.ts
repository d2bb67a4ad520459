import { getSearchSessionId, joinSearchSession, leaveSearchSession } from './searchSession';

const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('the next search screen continues the session, but leaving the search ends it', async () => {
  const first = joinSearchSession();
  leaveSearchSession();
  expect(joinSearchSession()).toBe(first);
  // Simulate a search screen that opens before the previous one has closed.
  joinSearchSession();
  leaveSearchSession();
  await nextTick();
  expect(getSearchSessionId()).toBe(first);

  leaveSearchSession();
  await nextTick();
  expect(getSearchSessionId()).toBe('');
  expect(joinSearchSession()).not.toBe(first);
});
