import { render, renderHook } from '@testing-library/react-native';
import { useLayoutEffect } from 'react';
import { useUnmountAwareTimeout } from './whileThere';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

it('does nothing for a list that has gone, whenever it was asked', () => {
  const { result, unmount } = renderHook(useUnmountAwareTimeout);
  const act = jest.fn();
  result.current.setTimeout(() => act('while it was there'));
  jest.runAllTimers();
  result.current.setTimeout(() => act('just before it went'));
  unmount();
  result.current.setTimeout(() => act('after that'));
  jest.runAllTimers();
  expect(act.mock.calls).toEqual([['while it was there']]);
});

it('does nothing between the end of what the list draws and the end of its effects', () => {
  const act = jest.fn();
  const Drawn = () => {
    useLayoutEffect(() => () => void jest.runAllTimers(), []);
    return null;
  };
  const List = () => {
    const { setTimeout: later } = useUnmountAwareTimeout();
    useLayoutEffect(() => later(act), [later]);
    return <Drawn />;
  };
  render(<List />).unmount();
  expect(act).not.toHaveBeenCalled();
});
