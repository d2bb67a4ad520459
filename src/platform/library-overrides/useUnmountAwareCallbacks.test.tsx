import { render, renderHook } from '@testing-library/react-native';
import { useLayoutEffect } from 'react';
import { useUnmountAwareTimeout } from './useUnmountAwareCallbacks';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('runs no callbacks after the unmount, whenever they were scheduled', () => {
  const { result, unmount } = renderHook(useUnmountAwareTimeout);
  const callback = jest.fn();
  result.current.setTimeout(() => callback('while mounted'));
  jest.runAllTimers();
  result.current.setTimeout(() => callback('just before the unmount'));
  unmount();
  result.current.setTimeout(() => callback('after the unmount'));
  jest.runAllTimers();
  expect(callback.mock.calls).toEqual([['while mounted']]);
});

it('runs no callbacks while the children of the list unmount', () => {
  const callback = jest.fn();
  const Row = () => {
    useLayoutEffect(() => () => void jest.runAllTimers(), []);
    return null;
  };
  const List = () => {
    const { setTimeout: schedule } = useUnmountAwareTimeout();
    useLayoutEffect(() => schedule(callback), [schedule]);
    return <Row />;
  };
  render(<List />).unmount();
  expect(callback).not.toHaveBeenCalled();
});
