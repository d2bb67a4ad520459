import { SyncStorage } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { BlockedMessageType, type BlockedRoleWithMessageCount } from './blockedFlow';
import { BlockedMessageManager } from './BlockedMessageManager';

const KEY = 'blocked_flow:role';
const role: Contact = { id: 'role', name: 'Mio', blockedByUser: true };
const { AWARE, UNBLOCKED, REACTIVE_UNBLOCK } = BlockedMessageType;

const send = jest.fn<Promise<void>, [BlockedRoleWithMessageCount, BlockedMessageType]>();
const block = jest.fn();
const unblock = jest.fn();
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
const sentTypes = () => send.mock.calls.map(([, type]) => type);

let manager: BlockedMessageManager;

beforeEach(() => {
  jest.useFakeTimers();
  jest.resetAllMocks();
  SyncStorage.removeItem(KEY);
  manager = new BlockedMessageManager();
  manager.setCallbacks(send, block, unblock);
});
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

/**
 * Simulates a flow (a blocked role's series of messages) that was interrupted by an app restart.
 */
const storeProgress = (attempts: number, maxAttempts: number) =>
  SyncStorage.setItem(KEY, JSON.stringify({ attempts, startedAt: 1, maxAttempts }));

/** Delays the role's next message until the returned function is called. */
function slowMessage(): () => void {
  let finish!: () => void;
  send.mockImplementationOnce(() => new Promise((resolve) => void (finish = resolve)));
  return () => finish();
}

it('continues a flow after a restart, and finally has the role block the user', async () => {
  storeProgress(150, 160);
  const flow = manager.startFlow(role);
  void manager.startFlow(role);
  await pass(5000);
  expect(send).toHaveBeenCalledWith(role, AWARE);
  expect(JSON.parse(SyncStorage.getItem(KEY)!)).toEqual({
    attempts: 151,
    startedAt: 1,
    maxAttempts: 160,
  });
  await pass(9 * 120_000);
  await flow;
  expect(send.mock.calls.slice(1).map(([{ blockAttempts }]) => blockAttempts)).toEqual([
    151, 152, 153, 154, 155, 156, 157, 158, 159,
  ]);
  expect(send.mock.lastCall?.[0].blockMaxAttempts).toBe(160);
  expect(block.mock.calls).toEqual([['role']]);
  expect(manager.isFlowActive('role')).toBe(false);
  expect(SyncStorage.getItem(KEY)).toBeNull();
});

it('chooses a new number of messages if the stored number is 0', async () => {
  storeProgress(0, 0);
  void manager.startFlow(role);
  await pass(5000);
  expect(send).toHaveBeenCalledTimes(1);
  expect(block).not.toHaveBeenCalled();
});

it('sends nothing if the flow is cancelled before its first message', async () => {
  const flow = manager.startFlow(role).catch((error: Error) => error.message);
  await pass(1000);
  manager.cancelAllFlows();
  expect(await flow).toBe('Aborted');
  await pass(200_000);
  expect(send).not.toHaveBeenCalled();
  expect(block).not.toHaveBeenCalled();
});

it('does not block the user if the flow is cancelled during its last message', async () => {
  storeProgress(9, 10);
  const finish = slowMessage();
  const flow = manager.startFlow(role);
  await pass(5000);
  manager.cancelFlow('role');
  finish();
  await flow;
  expect(block).not.toHaveBeenCalled();
});

it('does not change a newer flow of the same role when a cancelled flow ends', async () => {
  const finish = slowMessage();
  const old = manager.startFlow(role);
  await pass(5000);
  manager.cancelFlow('role');
  manager.startFlow(role).catch(() => undefined);
  await pass(5000);
  const record = SyncStorage.getItem(KEY);
  finish();
  await old;
  expect(manager.isFlowActive('role')).toBe(true);
  expect(SyncStorage.getItem(KEY)).toBe(record);
  manager.cancelAllFlows();
});

test.each([
  [0.19, [REACTIVE_UNBLOCK, AWARE]],
  [0.2, []],
])(
  'when the user blocks a role that blocks the user, the random number %s has the role send %j',
  async (draw, types) => {
    jest.spyOn(Math, 'random').mockReturnValueOnce(draw);
    await manager.onUserBlockAI(role);
    expect(unblock).toHaveBeenCalledTimes(types.length > 0 ? 1 : 0);
    await pass(10_000);
    expect(sentTypes()).toEqual(types);
    manager.cancelAllFlows();
  },
);

it('does not mention the block if the user unblocks the role before it has reacted', async () => {
  jest.spyOn(Math, 'random').mockReturnValueOnce(0);
  await manager.onUserBlockAI(role);
  await pass(1000);
  const reaction = manager.unblockReaction(role);
  await pass(200_000);
  await reaction;
  expect(sentTypes()).toEqual([UNBLOCKED]);
});

it('sends one last message when the role is unblocked', async () => {
  manager.startFlow(role).catch(() => undefined);
  await pass(5000);
  const reaction = manager.unblockReaction(role);
  await pass(200_000);
  await reaction;
  expect(sentTypes()).toEqual([AWARE, UNBLOCKED]);
});

it('does not thank the user for unblocking the role if the user blocks it again', async () => {
  const reaction = manager.unblockReaction(role);
  manager.startFlow(role).catch(() => undefined);
  await pass(5000);
  await reaction;
  expect(sentTypes()).toEqual([AWARE]);
  manager.cancelAllFlows();
});

it('thanks the user only once for unblocking, blocking and unblocking the role quickly', async () => {
  const reactions = [manager.unblockReaction(role)];
  manager.startFlow(role).catch(() => undefined);
  await pass(500);
  reactions.push(manager.unblockReaction(role));
  await pass(5000);
  await Promise.all(reactions);
  expect(sentTypes()).toEqual([UNBLOCKED]);
});

it('ignores the official assistant', async () => {
  const assistant = { id: OFFICIAL_ASSISTANT_ID, name: 'Ombrin' };
  jest.spyOn(Math, 'random').mockReturnValue(0);
  await manager.startFlow(assistant);
  await manager.unblockReaction(assistant);
  await manager.onUserBlockAI(assistant);
  await manager.reactiveUnblockReaction(assistant);
  await pass(200_000);
  expect([send, unblock].map((callback) => callback.mock.calls)).toEqual([[], []]);
});
