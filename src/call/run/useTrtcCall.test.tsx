import { act, renderHook } from '@testing-library/react-native';
import { StrictMode } from 'react';
import { AppState } from 'react-native';
import type { Contact } from '@/model';
import { createCallRoom } from '@/platform/call-room';
import { FakeCallRoom, FakeCallServer } from './testing';
import type { VoiceCallOptions } from './types';
import { useTrtcCall } from './useTrtcCall';

jest.mock('@/platform/call-room', () => ({ createCallRoom: jest.fn() }));
jest.mock('./buildCallPrompt', () => ({ buildCallPrompt: async () => ({ userMessages: [] }) }));
jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
}));

const inputs = { botId: 'bot', contact: { id: 'noa', name: 'Noa' } as Contact, config: {} };

test('a call ends when its screen unmounts, not when its inputs change', async () => {
  jest.useFakeTimers();
  Object.assign(AppState, { currentState: 'active' });
  const room = new FakeCallRoom(new Set());
  jest.mocked(createCallRoom).mockReturnValue(room);
  const server = new FakeCallServer();
  const { result, rerender, unmount } = renderHook(useTrtcCall, {
    wrapper: StrictMode,
    initialProps: inputs as VoiceCallOptions,
  });
  await act(() => jest.advanceTimersByTimeAsync(9000));
  expect(result.current).toMatchObject({ phase: 'joined', canToggleControls: true });
  expect(server.bodiesOf('start')).toHaveLength(1);

  const changed = { ...inputs, contact: { ...inputs.contact, name: 'Noah' }, moments: [] };
  rerender(changed as unknown as VoiceCallOptions);
  rerender({ ...changed, autoJoin: false } as unknown as VoiceCallOptions);
  await act(() => jest.advanceTimersByTimeAsync(9000));
  expect(result.current.phase).toBe('joined');
  expect(server.bodiesOf('stop')).toEqual([]);

  unmount();
  await jest.advanceTimersByTimeAsync(500);
  expect([room.isMicrophoneOpen, server.running.size]).toEqual([false, 0]);
});
