import type { Contact } from '@/model';
import { findLinkedContact } from './findLinkedContact';

const contact = (fields: Partial<Contact>): Contact => ({ id: 'c', name: 'c', ...fields });

test.each([
  ['made from it', [contact({ templateId: 'b' })], true],
  ['being it', [contact({ serverId: 'b' })], true],
  ['written on this device', [contact({ id: 'local' })], true],
  ['the only copy of its template', [contact({ templateId: 't' })], true],
  [
    'two copies of its template',
    [contact({ templateId: 't' }), contact({ templateId: 't' })],
    false,
  ],
  ['another role', [contact({ templateId: 'x' })], false],
])('%s', (_, contacts, isLinked) => {
  const bot = { id: ' b ', clientBotId: 'local', templateId: 't' };
  expect(!!findLinkedContact(contacts, bot)).toBe(isLinked);
});

test('a record without an id has no contact, not even one without a source', () => {
  expect(findLinkedContact([contact({})], { templateId: 't' })).toBeUndefined();
});
