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
  ['a text after an open transfer', { pendingTransferMessages: waiting }, ['Transfer!']],
  [
    'a transfer after an open red packet',
    { lastMessageType: 'transfer', pendingRedPacketMessages: waiting },
    ['Red packet!', 'Transfer'],
  ],
  [
    'a text after both',
    { pendingTransferMessages: waiting, pendingRedPacketMessages: waiting },
    ['Red packet!'],
  ],
])('after %s', (_, fields, expected) => {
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
