import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { findChatToShowInWidget } from './useMsgWidgetReload';

const role = (id: string, time?: number): Contact => ({
  id,
  name: id,
  ...(time !== undefined && {
    lastAssistantMessage: { lastMessage: `${id} says`, lastMessageTime: time },
  }),
});
const assistant = role(OFFICIAL_ASSISTANT_ID, 99);

test.each([
  ['the role with the latest message', [assistant, role('a', 1), role('b', 2), role('c')], 'b'],
  ['the first of two roles that wrote at the same time', [role('a', 2), role('b', 2)], 'a'],
  ['an invitation if there is no message from a role', [assistant, role('a')], 'tascal'],
])('the widget shows %s', (_, contacts, id) => {
  expect(findChatToShowInWidget(contacts)?.id).toBe(id);
});
