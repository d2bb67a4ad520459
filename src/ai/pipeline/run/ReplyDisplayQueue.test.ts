import { createUserMessage } from '../testing';
import { ReplyDisplayQueue } from './ReplyDisplayQueue';

test('a reply ends after its last message, even if the message cannot be shown', () => {
  jest.useFakeTimers();
  const queue = new ReplyDisplayQueue();
  const onEnd = jest.fn();
  const show = () => {
    throw new Error('broken screen');
  };
  queue.start('run', [createUserMessage('Hi')], show, onEnd);
  expect(() => jest.runAllTimers()).toThrow('broken screen');
  expect(onEnd).toHaveBeenCalledTimes(1);
  expect(queue.attemptIds).toEqual([]);
  jest.useRealTimers();
});
