import { endSearchSessionLater, getSearchSessionId, startSearchSession } from './searchSession';

const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('the next search screen continues the session, but leaving the search ends it', async () => {
  const first = startSearchSession();
  endSearchSessionLater();
  expect(startSearchSession()).toBe(first);
  // Simulate a search screen that opens before the previous one has closed.
  startSearchSession();
  endSearchSessionLater();
  await nextTick();
  expect(getSearchSessionId()).toBe(first);

  endSearchSessionLater();
  await nextTick();
  expect(getSearchSessionId()).toBe('');
  expect(startSearchSession()).not.toBe(first);
});
