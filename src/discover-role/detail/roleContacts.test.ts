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
    'no copy of the same template before the role is loaded',
    [sibling],
    { botId: 'bot' },
    undefined,
    undefined,
  ],
  [
    'the role that was created on this device',
    [plain, sibling, written],
    { botId: 'bot' },
    bot,
    written,
  ],
  ['the only copy of the same template', [plain, sibling], { botId: 'bot' }, bot, sibling],
  ['none of two copies', [sibling, twin], { botId: 'bot' }, bot, undefined],
  [
    "a copy of the route's template if the record has none",
    [sibling],
    { botId: 'bot', templateId: 'source' },
    { id: 'bot' },
    sibling,
  ],
  [
    'the only copy if the route contains no role',
    [sibling],
    { templateId: 'source' },
    undefined,
    sibling,
  ],
  ['no role for an empty route', [plain], {}, undefined, undefined],
  ['no role for an empty record', [plain], {}, {}, undefined],
])('the chat button opens %s', (_, contacts, route, record, expected) => {
  expect(findCreatorRoleContact(contacts, route, record)).toBe(expected);
});

test("distinguishes a copy from the creator's own role", () => {
  expect(findRouteMatch([copy, own], { botId: 'bot' })).toBe(copy);
  expect(findOwnContact([copy, own], 'bot')).toBe(own);
  expect(findOwnContact([plain], undefined)).toBeUndefined();
});

test("finds a template's copy by the first id that matches", () => {
  expect(findTemplateContact([sibling, copy], 'bot', 'source')).toBe(copy);
  expect(findTemplateContact([sibling], 'gone', 'source')).toBe(sibling);
  expect(findTemplateContact([plain, own], undefined, 'bot')).toBeUndefined();
});

test.each([
  ['a copy', [plain, copy], copy],
  ['the role itself', [plain, own], own],
  ['the role that was created on this device', [plain, written], written],
  ['the only copy of the same template', [plain, sibling], sibling],
  ['none of two copies', [sibling, twin], undefined],
  ['no other role', [plain], undefined],
])('a role in a list is linked to %s', (_, contacts, expected) => {
  expect(findLinkedContact(contacts, { ...bot, id: ' bot ' })).toBe(expected);
});

test('a record without an id is linked to no role, not even to a copy of its template', () => {
  expect(findLinkedContact([plain, sibling], { templateId: 'source' })).toBeUndefined();
});
