import {
  endSearchSessionIfLastScreen,
  getSearchSessionId,
  startOrJoinSearchSession,
} from './searchSession';

const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('the next search screen continues the session, but leaving the search ends it', async () => {
  const first = startOrJoinSearchSession();
  endSearchSessionIfLastScreen();
  expect(startOrJoinSearchSession()).toBe(first);
  // Simulate a search screen that opens before the previous one has closed.
  startOrJoinSearchSession();
  endSearchSessionIfLastScreen();
  await nextTick();
  expect(getSearchSessionId()).toBe(first);

  endSearchSessionIfLastScreen();
  await nextTick();
  expect(getSearchSessionId()).toBe('');
  expect(startOrJoinSearchSession()).not.toBe(first);
});
