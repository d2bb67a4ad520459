import { throttle } from './useThrottledCallback';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('the last call of an interval runs at its end, unless it is cancelled', () => {
  const run = jest.fn();
  const { call, cancel } = throttle(run, 1000);
  call('first');
  call('second');
  call('third');
  expect(run.mock.calls).toEqual([['first']]);
  jest.advanceTimersByTime(1000);
  expect(run.mock.calls).toEqual([['first'], ['third']]);
  call('fourth');
  cancel();
  jest.advanceTimersByTime(5000);
  expect(run).toHaveBeenCalledTimes(2);
  call('fifth');
  expect(run).toHaveBeenCalledTimes(3);
});
