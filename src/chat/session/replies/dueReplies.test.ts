import type { LocalMessage } from '@/model';
import type * as dueReplies from './dueReplies';

jest.mock('@/platform/ids', () => ({
  createId: () => jest.requireActual('node:crypto').randomUUID(),
}));
jest.mock('@/core/diagnostics', () => ({ reportError: jest.fn(), logger: {} }));

/** What the next start of the app finds. */
function restart(): typeof dueReplies {
  let module!: typeof dueReplies;
  // Some packages keep watch over being there once.
  Object.assign(globalThis, {
    __fbBatchedBridgeConfig: undefined,
    __JOTAI_DEFAULT_STORE__: undefined,
  });
  jest.isolateModules(() => {
    module = jest.requireActual<typeof dueReplies>('./dueReplies');
  });
  return module;
}

it('knows of a reply after a reload in the same moment, and knows of it once', async () => {
  const messages: LocalMessage[] = [{ id: 'm', role: 'user', content: 'hi', createdAt: 1 }];
  const first = restart();
  first.oweReply('chat', messages);
  for (const { oweReply, readDueReplies, takeDueReplies } of [restart(), restart()]) {
    // The reload may have cut off the text's check, which is then made again.
    oweReply('chat', messages);
    await readDueReplies();
    expect(takeDueReplies('chat', messages)).toHaveLength(1);
    await new Promise((resolve) => setTimeout(resolve, 30));
  }
  const last = restart();
  await last.readDueReplies();
  last.settleReply('chat', last.takeDueReplies('chat', messages)[0]!.id);
  await new Promise((resolve) => setTimeout(resolve, 30));
  const after = restart();
  await after.readDueReplies();
  expect(after.takeDueReplies('chat', messages)).toEqual([]);
});
