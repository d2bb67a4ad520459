/*
 * Checks how a published role or a template is matched to a contact in the user's list. The
 * contacts below differ in which field holds the id, and the tests combine them to check which
 * match wins. Results are compared with `toBe`, so a test passes only if the very same contact
 * object is returned, not an equal one.
 */
import type { Contact } from '@/model';
import {
  findContactByBotId,
  findContactByBotOrTemplateId,
  findContactByTemplateId,
  findContactToChatWith,
  findLinkedContact,
} from './findContact';

const contact = (id: string, fields: Partial<Contact> = {}): Contact => ({
  id,
  name: id,
  ...fields,
});
const unrelatedRole = contact('plain');
const copy = contact('copy', { templateId: 'bot', serverId: 's1' });
const ownRole = contact('own', { serverId: 'bot' });
const templateCopy = contact('sibling', { templateId: 'source' });
const otherTemplateCopy = contact('twin', { templateId: 'source' });
const localRole = contact('written-here');

/**
 * `clientBotId` equals the `id` of `localRole`. The spaces around "source" check that the template
 * id is trimmed before the search.
 */
const bot = { id: 'bot', clientBotId: 'written-here', templateId: ' source ' };

// The columns are the name, the contacts, the ids in the route, the loaded record and the expected
// contact. In the row for the role created on this device, `templateCopy` comes first in the list,
// yet `localRole` wins, because a template is tried only after the bot's own ids.
test.each([
  ['a copy', [unrelatedRole, copy, ownRole], { botId: 'bot' }, undefined, copy],
  ['the role itself', [unrelatedRole, ownRole], { botId: 'bot' }, undefined, ownRole],
  [
    'no copy of the same template before the role is loaded',
    [templateCopy],
    { botId: 'bot' },
    undefined,
    undefined,
  ],
  [
    'the role that was created on this device',
    [unrelatedRole, templateCopy, localRole],
    { botId: 'bot' },
    bot,
    localRole,
  ],
  [
    'the only copy of the same template',
    [unrelatedRole, templateCopy],
    { botId: 'bot' },
    bot,
    templateCopy,
  ],
  ['none of two copies', [templateCopy, otherTemplateCopy], { botId: 'bot' }, bot, undefined],
  [
    "a copy of the route's template if the record has none",
    [templateCopy],
    { botId: 'bot', templateId: 'source' },
    { id: 'bot' },
    templateCopy,
  ],
  [
    'the only copy if the route contains no role',
    [templateCopy],
    { templateId: 'source' },
    undefined,
    templateCopy,
  ],
  ['no role for an empty route', [unrelatedRole], {}, undefined, undefined],
  ['no role for an empty record', [unrelatedRole], {}, {}, undefined],
])('the chat button opens %s', (_, contacts, route, record, expected) => {
  expect(findContactToChatWith(contacts, route, record)).toBe(expected);
});

test("distinguishes a copy from the creator's own role", () => {
  expect(findContactByBotOrTemplateId([copy, ownRole], { botId: 'bot' })).toBe(copy);
  // `copy` comes first but has the `serverId` "s1", so the search goes on to `ownRole`.
  expect(findContactByBotId([copy, ownRole], 'bot')).toBe(ownRole);
  // `unrelatedRole` has no `serverId`. Without the check for a missing id, `undefined` would equal
  // `undefined` and match it.
  expect(findContactByBotId([unrelatedRole], undefined)).toBeUndefined();
});

test("finds a template's copy by the first id that matches", () => {
  // The order of the ids counts, not that of the contacts: "bot" is tried first and finds `copy`,
  // although `templateCopy` is first in the list.
  expect(findContactByTemplateId([templateCopy, copy], 'bot', 'source')).toBe(copy);
  expect(findContactByTemplateId([templateCopy], 'gone', 'source')).toBe(templateCopy);
  // `ownRole` has "bot" as its `serverId`, which this search does not look at.
  expect(findContactByTemplateId([unrelatedRole, ownRole], undefined, 'bot')).toBeUndefined();
});

test.each([
  ['a copy', [unrelatedRole, copy], copy],
  ['the role itself', [unrelatedRole, ownRole], ownRole],
  ['the role that was created on this device', [unrelatedRole, localRole], localRole],
  ['the only copy of the same template', [unrelatedRole, templateCopy], templateCopy],
  ['none of two copies', [templateCopy, otherTemplateCopy], undefined],
  ['no other role', [unrelatedRole], undefined],
])('a role in a list is linked to %s', (_, contacts, expected) => {
  expect(findLinkedContact(contacts, { ...bot, id: ' bot ' })).toBe(expected);
});

test('a record without an id is linked to no role, not even to a copy of its template', () => {
  expect(
    findLinkedContact([unrelatedRole, templateCopy], { templateId: 'source' }),
  ).toBeUndefined();
});
