import { renderHook } from '@testing-library/react-native';
import { sensorTrack } from '@/core/analytics';
import { configAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';
import { useDelayedReply } from './useDelayedReply';

const sticker: LocalMessage = {
  id: 'm',
  role: 'user',
  content: '{"type":"sticker"}',
  createdAt: 1,
};
const picture = { ...sticker, content: '{"type":"user_image","status":"failed"}' };
const waiting = {
  messages: [sticker],
  unreadMessageIds: ['m'],
  status: 'streamed' as const,
  hasNewer: false,
};

test.each([
  ['something waits', {}, 1],
  ['nothing waits', { unreadMessageIds: [] }, 0],
  ['a picture has failed', { messages: [picture] }, 0],
  ['a reply is on its way', { status: 'streaming' as const }, 0],
  ['the newest messages are not there', { hasNewer: true }, 0],
])('when %s, the end of the list asks for a reply %#', (_, state, replies) => {
  const click = jest.spyOn(sensorTrack, 'click').mockImplementation();
  click.mockClear();
  store.set(configAtom, (config) => ({ ...config, replyMode: 'scroll' }));
  const handleGenerate = jest.fn();
  const { result } = renderHook(() => useDelayedReply({ ...waiting, ...state, handleGenerate }));
  expect(result.current.afterWriting).toBeUndefined();
  result.current.afterScrolling?.();
  expect(handleGenerate).toHaveBeenCalledTimes(replies);
  expect(click.mock.calls.map(([, properties]) => properties?.content_add_info)).toEqual(
    Array(replies).fill({ type: 'sticker' }),
  );
});
