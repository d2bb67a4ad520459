import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { i18n } from '@/core/i18n';
import type { Contact, LocalMessage } from '@/model';
import { MoneyTags } from './ConversationTags';

const waiting = [{}] as LocalMessage[];

test.each<[string, Partial<Contact>, string[]]>([
  ['a text', { lastMessageType: 'text' }, []],
  ['a transfer', { lastMessageType: 'transfer' }, ['Transfer']],
  ['a red packet', { lastMessageType: 'red_packet' }, ['Red packet']],
  ['a text while a transfer is pending', { pendingTransferMessages: waiting }, ['Transfer!']],
  [
    'a transfer while a red packet is pending',
    { lastMessageType: 'transfer', pendingRedPacketMessages: waiting },
    ['Red packet!', 'Transfer'],
  ],
  [
    'a text while both are pending',
    { pendingTransferMessages: waiting, pendingRedPacketMessages: waiting },
    ['Red packet!'],
  ],
])('tags if the last message is %s', (_, fields, expected) => {
  const contact = { id: 'c', name: 'c', ...fields };
  render(
    <Text>
      <MoneyTags contact={contact} t={i18n.t} />
    </Text>,
  );
  const tags = screen.queryAllByText(/^\[/).map(({ props }) => {
    const isWaiting = props.className === 'text-danger';
    return props.children.replace(/[[\] ]+$|^\[/g, '') + (isWaiting ? '!' : '');
  });
  expect(tags).toEqual(expected);
});
