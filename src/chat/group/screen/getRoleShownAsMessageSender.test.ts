import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { getRoleShownAsMessageSender } from './getRoleShownAsMessageSender';

const roles = [{ id: 'mika', name: 'Mika II', avatar: 'new.jpg', tapSuffix: ' on the nose' }];
const spoken = { type: 'text', content: 'Hi', groupSenderId: 'mika', groupSenderName: 'Mika' };
const tap = { type: 'tap', groupTargetId: 'mika', groupTargetName: 'Mika' };

test.each([
  [
    'a member has its current name and its earlier avatar',
    'assistant',
    { ...spoken, groupSenderAvatar: 'old.jpg' },
    { id: 'mika', name: 'Mika II', avatar: 'old.jpg', tapSuffix: ' on the nose' },
  ],
  [
    'a deleted role keeps the name of the message',
    'assistant',
    { ...spoken, groupSenderId: 'gone', groupSenderAvatar: 'old.jpg' },
    { id: 'gone', name: 'Mika', avatar: 'old.jpg' },
  ],
  ['a message without a sender', 'assistant', 'Hi', { id: 'group-ai', name: i18n.t('角色') }],
  ['the role that the user has nudged', 'user', tap, { id: 'mika', name: 'Mika' }],
  ['a text of the user belongs to no role', 'user', { ...spoken }, undefined],
  ['a nudge without a target', 'user', { type: 'tap' }, undefined],
] as const)('%s', (_, role, said, contact) => {
  const content = typeof said === 'string' ? said : JSON.stringify(said);
  const found = getRoleShownAsMessageSender({ role, content }, roles as Contact[], 'conversation');
  expect(found).toEqual(contact && { ...contact, cid: 'conversation' });
});
