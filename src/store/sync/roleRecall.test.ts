import { apiClient } from '@/core/api';
import { finalizeRoleRecalledMessageSync } from './recallRoleMessages';
import { parseRoleRecalledMessageAction } from './roleRecall';
import { getRoleRecallThoughts, saveRoleRecallThoughts } from './roleRecallThoughts';
import { createUserTextMessage, FakeChatServer } from './testing';

jest.mock('@/platform/toast', () => ({}));
jest.mock('@/core/api', () => ({ ...jest.requireActual('@/core/api'), apiClient: {} }));

const flagged = (content: string) =>
  createUserTextMessage('m', { role: 'assistant', isRecalled: true, content });

it.each([
  ['{"type":"text","content":7}', { type: 'text', content: '' }],
  ['{"type":"sticker","id":"s","name":"n"}', { type: 'sticker', id: 's', name: 'n' }],
  ['{"type":"sticker","name":"n"}', undefined],
  ['{"type":"transfer","amount":1}', undefined],
  ['bare words', undefined],
])('parses a message that the server flags as recalled: %s', (content, payload) => {
  expect(parseRoleRecalledMessageAction(flagged(content))?.originalPayload).toEqual(payload);
});

it.each([
  [
    [' a  b ', '我 没 看'],
    ['a b', '我没看'],
  ],
  [
    ['1', '2', '3', '4', '5', '6', '7'],
    ['1', '2', '3', '4', '5'],
  ],
  [
    ["I almost told him everything, didn't I?", '我差一點就全部告訴他了呢'],
    ['I almost told him', '我差一點就全部告訴他'],
  ],
  [['ok', '快删了'], null],
  [['  '], null],
  ['no list', null],
])('shortens the thoughts %j to %j', (thoughts, expected) => {
  localStorage.clear();
  saveRoleRecallThoughts('chat', 'm', thoughts);
  expect(getRoleRecallThoughts('chat', 'm')).toEqual(expected);
});

it('counts messages that are already recalled as successes, but no other failures', async () => {
  expectLogs('Failed to recall role message after sync');
  const server = new FakeChatServer();
  Object.assign(apiClient, server.client);
  const messages = [{ ...flagged('{"type":"text","content":"a"}') }];
  const results = [{ clientMessageId: 'm', messageId: '1', status: 'exists' as const }];
  const recall = async () =>
    (await finalizeRoleRecalledMessageSync('cid', messages, results)).recalledMessageIds.size;

  expect(await recall()).toBe(1);
  server.getFault = () => 400;
  expect(await recall()).toBe(0);
  server.errorMessage = 'This message cannot be recalled';
  expect(await recall()).toBe(0);
  server.errorMessage = 'Message Already recalled';
  expect(await recall()).toBe(1);
  server.getFault = () => 500;
  expect(await recall()).toBe(0);
});
