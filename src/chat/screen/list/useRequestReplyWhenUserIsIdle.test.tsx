/*
 * Checks in which chat states scrolling to the end requests a reply in the mode "scroll". Each
 * case changes at most one field of a chat that is ready for a reply, so a result of 0 comes from
 * that field alone.
 */
import { renderHook } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import { atomStore, configAtom } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useRequestReplyWhenUserIsIdle } from './useRequestReplyWhenUserIsIdle';

const sticker: LocalMessage = {
  id: 'm',
  role: 'user',
  content: '{"type":"sticker"}',
  createdAt: 1,
};
/**
 * Keeps the id "m", so it still counts as unread and only its content can prevent the reply.
 */
const failedImage = { ...sticker, content: '{"type":"user_image","status":"failed"}' };
const unread = {
  messages: [sticker],
  unreadMessageIds: ['m'],
  status: 'streamed' as const,
  hasNewer: false,
};

test.each([
  ['a message is unread', 1, {}],
  ['all messages are read', 0, { unreadMessageIds: [] }],
  ['only a failed image is unread', 0, { messages: [failedImage] }],
  ['the role is replying', 0, { status: 'streaming' as const }],
  ['the newest messages are not loaded', 0, { hasNewer: true }],
])('when %s, scrolling to the end requests %i replies', (_, replies, state) => {
  const click = jest.spyOn(sensorTrack, 'click').mockImplementation();
  // Spying on a method again returns the existing spy, which may still hold calls from the
  // previous case.
  click.mockClear();
  atomStore.set(configAtom, (config) => ({ ...config, replyMode: 'scroll' }));
  const handleGenerate = jest.fn();
  const { result } = renderHook(() =>
    useRequestReplyWhenUserIsIdle({ ...unread, ...state, handleGenerate }),
  );
  expect(result.current.afterWriting).toBeUndefined();
  result.current.afterScrolling?.();
  expect(handleGenerate).toHaveBeenCalledTimes(replies);
  // With 0 replies, the expected array is empty, so this also checks that nothing is tracked.
  expect(click.mock.calls.map(([, properties]) => properties?.content_add_info)).toEqual(
    Array(replies).fill({ type: 'sticker' }),
  );
});
