import type { Contact } from '@/model';
import {
  findCreatorRoleContact,
  findLinkedContact,
  findOwnContact,
  findRouteMatch,
  findTemplateContact,
} from './roleContacts';

const contact = (id: string, fields: Partial<Contact> = {}): Contact => ({
  id,
  name: id,
  ...fields,
});
const plain = contact('plain');
const copy = contact('copy', { templateId: 'bot', serverId: 's1' });
const own = contact('own', { serverId: 'bot' });
const sibling = contact('sibling', { templateId: 'source' });
const twin = contact('twin', { templateId: 'source' });
const written = contact('written-here');

const bot = { id: 'bot', clientBotId: 'written-here', templateId: ' source ' };

test.each([
  ['a copy', [plain, copy, own], { botId: 'bot' }, undefined, copy],
  ['the role itself', [plain, own], { botId: 'bot' }, undefined, own],
  [
    'no copy of the source before the role is known',
    [sibling],
    { botId: 'bot' },
    undefined,
    undefined,
  ],
  ['the role of this device', [plain, sibling, written], { botId: 'bot' }, bot, written],
  ['the only copy of the same source', [plain, sibling], { botId: 'bot' }, bot, sibling],
  ['neither of two copies', [sibling, twin], { botId: 'bot' }, bot, undefined],
  [
    "the address's source, for want of the record's",
    [sibling],
    { botId: 'bot', templateId: 'source' },
    { id: 'bot' },
    sibling,
  ],
  [
    'the only copy, without a role in the address',
    [sibling],
    { templateId: 'source' },
    undefined,
    sibling,
  ],
  ['nothing for an address that says nothing', [plain], {}, undefined, undefined],
  ['nothing for a record that says nothing', [plain], {}, {}, undefined],
])('the chat button leads to %s', (_, contacts, route, record, expected) => {
  expect(findCreatorRoleContact(contacts, route, record)).toBe(expected);
});

test("a copy is not its creator's own role", () => {
  expect(findRouteMatch([copy, own], { botId: 'bot' })).toBe(copy);
  expect(findOwnContact([copy, own], 'bot')).toBe(own);
  expect(findOwnContact([plain], undefined)).toBeUndefined();
});

test("a template's copy is found by the address first, then by the template", () => {
  expect(findTemplateContact([sibling, copy], 'bot', 'source')).toBe(copy);
  expect(findTemplateContact([sibling], 'gone', 'source')).toBe(sibling);
  expect(findTemplateContact([plain, own], undefined, 'bot')).toBeUndefined();
});

test.each([
  ['a copy', [plain, copy], copy],
  ['the role itself', [plain, own], own],
  ['the role of this device', [plain, written], written],
  ['the only copy of the same source', [plain, sibling], sibling],
  ['neither of two copies', [sibling, twin], undefined],
  ['no other role', [plain], undefined],
])('a role in a list leads to %s', (_, contacts, expected) => {
  expect(findLinkedContact(contacts, { ...bot, id: ' bot ' })).toBe(expected);
});

test('a record without an id leads to no role, not even to a copy of its source', () => {
  expect(findLinkedContact([plain, sibling], { templateId: 'source' })).toBeUndefined();
});
