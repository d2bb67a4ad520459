import { logger } from '@/core/diagnostics';
import { createCallRoom, type CallRoom } from '@/platform/call-room';
import { trtcService } from '.';

jest.mock('@/platform/call-room', () => ({ createCallRoom: jest.fn() }));

const room = {
  unRegisterAllListener: jest.fn(),
  muteLocalAudio: jest.fn(async () => undefined),
  exitRoom: jest.fn(async () => undefined),
  destroy: jest.fn(),
};

beforeEach(() => {
  jest.spyOn(logger, 'log').mockImplementation();
  trtcService.destroy();
  jest.clearAllMocks();
  jest.mocked(createCallRoom).mockReturnValue(room as Partial<CallRoom> as CallRoom);
});

test('ending a call creates no room', async () => {
  await trtcService.exitRoom();
  await trtcService.cleanup();
  trtcService.destroy();
  expect(createCallRoom).not.toHaveBeenCalled();
});

test('a room is released even if leaving it fails, and the next call gets a new one', async () => {
  await trtcService.setMuted(true);
  room.exitRoom.mockRejectedValueOnce(new Error('Still there'));
  await expect(trtcService.cleanup()).rejects.toThrow('Still there');
  expect(room.destroy).toHaveBeenCalledTimes(1);
  await trtcService.setMuted(false);
  expect(createCallRoom).toHaveBeenCalledTimes(2);
});

test('leaving the last room slowly does not affect the room of the next call', async () => {
  const rooms = [
    { ...room, destroy: jest.fn() },
    { ...room, destroy: jest.fn() },
  ];
  rooms.forEach((next) => jest.mocked(createCallRoom).mockReturnValueOnce(next as never));
  let leave = () => {};
  rooms[0]!.exitRoom = jest.fn(
    () => new Promise<undefined>((resolve) => (leave = () => resolve(undefined))),
  );
  await trtcService.setMuted(true);
  const leaving = trtcService.cleanup();
  await trtcService.setMuted(false);
  leave();
  await leaving;
  expect(rooms.map(({ destroy }) => destroy.mock.calls.length)).toEqual([1, 0]);
});
