import { render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { i18n } from '@/core/i18n';
import type { Contact, LocalMessage } from '@/model';
import { RedPacketAndTransferTags } from './ConversationTags';

const pendingMessages = [{}] as LocalMessage[];

test.each<[string, Partial<Contact>, string[]]>([
  ['a text', { lastMessageType: 'text' }, []],
  ['a transfer', { lastMessageType: 'transfer' }, ['Transfer']],
  ['a red packet', { lastMessageType: 'red_packet' }, ['Red packet']],
  [
    'a text while a transfer is pending',
    { pendingTransferMessages: pendingMessages },
    ['Transfer!'],
  ],
  [
    'a transfer while a red packet is pending',
    { lastMessageType: 'transfer', pendingRedPacketMessages: pendingMessages },
    ['Red packet!', 'Transfer'],
  ],
  [
    'a text while both are pending',
    { pendingTransferMessages: pendingMessages, pendingRedPacketMessages: pendingMessages },
    ['Red packet!'],
  ],
])('tags if the last message is %s', (_, fields, expected) => {
  const contact = { id: 'c', name: 'c', ...fields };
  render(
    <Text>
      <RedPacketAndTransferTags contact={contact} t={i18n.t} />
    </Text>,
  );
  const tags = screen.queryAllByText(/^\[/).map(({ props }) => {
    const isPending = props.className === 'text-danger';
    return props.children.replace(/[[\] ]+$|^\[/g, '') + (isPending ? '!' : '');
  });
  expect(tags).toEqual(expected);
});
