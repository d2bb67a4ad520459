import { BASE_DELAY_MS } from '../delivery/chatConstants';
import { createUserMessage } from '../testing';
import { ReplyDisplayQueue } from './ReplyDisplayQueue';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a reply ends after its last message, even if the message cannot be shown', () => {
  const queue = new ReplyDisplayQueue();
  const onEnd = jest.fn();
  const show = () => {
    throw new Error('broken screen');
  };
  queue.start('run', [createUserMessage('Hi')], show, onEnd);
  expect(() => jest.runAllTimers()).toThrow('broken screen');
  expect(onEnd).toHaveBeenCalledTimes(1);
  expect(queue.attemptIds).toEqual([]);
});

test('a reply does not wait for the messages of a stopped reply', () => {
  const queue = new ReplyDisplayQueue();
  const shown: string[] = [];
  const display = (attemptId: string, ...texts: string[]) =>
    queue.start(
      attemptId,
      texts.map((text) => createUserMessage(text)),
      () => shown.push(attemptId),
      () => undefined,
    );
  display('first', 'Hi', 'there');
  display('stopped', 'How', 'are', 'you?');
  queue.stop('stopped');
  const start = performance.now();
  display('last', 'Hello');
  jest.runAllTimers();
  expect(shown).toEqual(['first', 'first', 'last']);
  expect(performance.now() - start).toBe(2 * BASE_DELAY_MS);
});
