import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { FeatureUseFrequency, LocalMessage } from '@/model';
import { transformMessagesForAI } from './transformMessagesForAI';

SyncStorage.setItem(STORAGE_KEYS.TASCAL_ID, 'linked');
const PARTIES = { profileUserId: 'user', contactUserId: 'role', currencyCode: 'CNY' };

function describeMessage(
  role: LocalMessage['role'],
  action: object | string,
  frequency: FeatureUseFrequency = 'always',
) {
  const content = typeof action === 'string' ? action : JSON.stringify(action);
  const frequencies = { stickersFrequency: frequency, pokeFrequency: frequency };
  const message = { id: 'm', role, content, createdAt: 1 };
  return transformMessagesForAI([message], frequencies, PARTIES)[0]?.content;
}

const transfer = (status: string, transferRoleId: string) => ({
  type: 'transfer',
  amount: 5200,
  status,
  transferRoleId,
});
const MONEY = '转账金额是：¥52.00（CNY），转账备注是：无备注';

it.each([
  ['user', transfer('pending', 'user'), `(对方向你发起了一次转账，${MONEY})`],
  ['user', transfer('pending', 'linked'), `(对方向你发起了一次转账，${MONEY})`],
  ['user', transfer('received', 'user'), `(对方向你发起了一次转账，该转账已被你接收，${MONEY})`],
  ['assistant', transfer('received', 'user'), `(你接收了对方的转账，${MONEY})`],
  ['assistant', transfer('pending', 'role'), `(你向对方发起了一次转账，${MONEY})`],
  [
    'assistant',
    transfer('rejected', 'role'),
    `(你向对方发起了一次转账，该转账已被对方退还，${MONEY})`,
  ],
  ['user', transfer('rejected', 'role'), `(对方退还了你的转账，${MONEY})`],
] as const)('describes a transfer in a message of the %s: %j', (role, action, line) => {
  expect(describeMessage(role, action)).toBe(line);
});

const voice = (status: string) => ({ type: 'user_voice', status, url: 'a', completion: '' });
const recall = (recallState: string) => ({
  type: 'recalled_message',
  originalType: 'text',
  originalPayload: { type: 'text', content: '想你' },
  recallState,
  recalledAt: 1,
});

it.each([
  ['user', voice('completed'), '(对方发送了一段语音，语音内容是: （对方输入的语音内容为空）)'],
  ['user', voice('recognizing'), JSON.stringify(voice('recognizing'))],
  ['user', { type: 'tap', suffix: '的头' }, '(对方拍了拍你的头)'],
  ['assistant', { type: 'tap' }, '(你拍了拍对方)'],
  [
    'user',
    { type: 'sticker', id: '1', name: '猫', image: 'a.png' },
    '{"type":"sticker","id":"1","name":"猫"}',
  ],
  ['user', recall('seen'), '(对方撤回了一条消息，你在撤回前已经看到了内容：想你)'],
  ['user', recall('unseen'), '(对方撤回了一条消息，你没有看到被撤回的具体内容)'],
  ['assistant', { type: 'change_status', status_content: 'a', leave: true }, undefined],
  ['assistant', 'plain words', 'plain words'],
] as const)('describes a message of the %s: %j', (role, action, line) => {
  expect(describeMessage(role, action)).toBe(line);
});

it('reminds a role of a recalled message, without its thoughts', () => {
  const action = {
    ...recall('seen'),
    source: 'assistant_generated',
    innerThoughts: ['oops', 'oh'],
  };
  const line = describeMessage('assistant', action);
  expect(line).toContain('想你');
  expect(line).not.toContain('oops');
});

it('leaves out stickers and nudges of a role that may not send them, but keeps those of the user', () => {
  for (const type of ['sticker', 'tap']) {
    expect(describeMessage('assistant', { type, id: '1', name: 'a' }, 'never')).toBeUndefined();
    expect(describeMessage('user', { type, id: '1', name: 'a' }, 'never')).toBeDefined();
  }
});
