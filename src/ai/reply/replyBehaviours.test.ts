import { convertTextToVoice, shouldExecuteBan } from './replyBehaviours';
import { processStickers } from './stickerActions';
import { handleTransferMessage } from './transferActions';
import { transformActionsForUiMessages } from './uiMessages';

it.each([
  [[{ type: 'ban', offense_level: 9 }], true],
  [
    [
      { type: 'ban', offense_level: 8 },
      { type: 'ban', offense_level: 10 },
    ],
    false,
  ],
  [[{ type: 'ban' }], false],
  [[{ type: 'text' }], false],
])('blocks the user according to the first ban in %j', (actions, isBanned) => {
  expect(shouldExecuteBan(actions)).toBe(isBanned);
});

it('removes asterisks from voice messages', () => {
  const spoken = convertTextToVoice([{ type: 'text', content: '*smiles* So **late**! 2*3*4 *' }]);
  expect(spoken).toEqual([{ type: 'voice_message', content: 'smiles So late! 2*3*4 *' }]);
});

it.each([
  [52.5, 5250],
  ['8.8', 880],
  [12.345, 1235],
  [0, null],
  [-5, null],
  [0.001, null],
  [1e300, null],
  ['a lot', null],
])('converts a transfer of %s to %s cents', (amount, cents) => {
  const actions = [{ type: 'transfer', amount, note: 'tea' }];
  const [transfer] = handleTransferMessage({ actions, contactId: 'role', profileId: 'user' });
  expect(transfer?.amount ?? null).toBe(cents);
  if (!transfer) return;
  expect(transfer).toMatchObject({ status: 'pending', note: 'tea', transferRoleId: 'role' });
  expect(handleTransferMessage({ actions, contactId: 'role' })).toEqual(actions);
});

it('finds stickers in the catalogue, then by emotion, and drops the others', () => {
  const cat = { id: 'c', name: 'cat', image: 'cat.png' };
  const happy = { id: 'h', name: 'happy', image: 'happy.png' };
  const actions = ['cat', 'glad', 'table'].map((name) => ({ type: 'sticker', id: 'x', name }));
  const stickers = processStickers(
    actions,
    ({ name }) => (name === 'cat' ? cat : undefined),
    (name) => (name === 'glad' ? happy : { id: 't', name, image: '' }),
  );
  expect(stickers).toEqual([
    { type: 'sticker', ...cat },
    { type: 'sticker', ...happy },
  ]);
});

it('creates messages in order for the actions that a chat can show', () => {
  const actions = ['change_status', 'text', 'voice_message'].map((type) => ({
    type,
    messageId: type,
  }));
  const guide = { shouldShowVoiceGuide: true, guideIndex: 1 };
  const [text, voice, ...rest] = transformActionsForUiMessages(true, actions, guide);
  expect(rest).toEqual([]);
  expect(text).toMatchObject({ id: 'text', syncStatus: 'pending', showVoiceGuide: true });
  expect(voice).toMatchObject({
    id: 'voice_message',
    syncStatus: 'pending',
    blockedWhenSent: true,
  });
  expect(voice!.createdAt).toBe(text!.createdAt + 1);
});
