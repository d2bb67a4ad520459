import {
  acquireSearchAnalyticsId,
  getSearchAnalyticsId,
  releaseSearchAnalyticsId,
} from './searchSession';

const nextTick = () => new Promise((resolve) => setTimeout(resolve, 5));

test('the next search screen continues the session, but leaving the search ends it', async () => {
  const first = acquireSearchAnalyticsId();
  releaseSearchAnalyticsId();
  expect(acquireSearchAnalyticsId()).toBe(first);
  // Simulate a search screen that opens before the previous one has closed.
  acquireSearchAnalyticsId();
  releaseSearchAnalyticsId();
  await nextTick();
  expect(getSearchAnalyticsId()).toBe(first);

  releaseSearchAnalyticsId();
  await nextTick();
  expect(getSearchAnalyticsId()).toBe('');
  expect(acquireSearchAnalyticsId()).not.toBe(first);
});
