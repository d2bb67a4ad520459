/*
 * Follows one search session through screens that open and close, using the module's shared
 * counter and real timers. The calls build on each other, so their order matters.
 */
import {
  endSearchSessionIfLastScreen,
  getSearchSessionId,
  startOrContinueSearchSession,
} from './searchSession';

/**
 * Waits 5 ms, so that the session's own 0 ms timer has fired.
 */
const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('the next search screen continues the session, but leaving the search ends it', async () => {
  const first = startOrContinueSearchSession();
  endSearchSessionIfLastScreen();
  expect(startOrContinueSearchSession()).toBe(first);
  // Simulate a search screen that opens before the previous one has closed.
  startOrContinueSearchSession();
  endSearchSessionIfLastScreen();
  await nextTick();
  expect(getSearchSessionId()).toBe(first);

  endSearchSessionIfLastScreen();
  await nextTick();
  expect(getSearchSessionId()).toBe('');
  expect(startOrContinueSearchSession()).not.toBe(first);
});
