import { setContacts } from '@/core/state';
import type { LocalMessage } from '@/model';
import { saveRoleRecallThoughts } from '@/store/sync';
import {
  applyRoleRecallLocalState,
  formatRoleRecallModalDisplayName,
  isRoleRecallPeeked,
  markRoleRecallUnlocked,
} from '.';

jest.mock('@/core/diagnostics', () => ({}));

const recalled = (id: string, changes: Partial<LocalMessage> = {}): LocalMessage => ({
  id,
  role: 'assistant',
  content: '{"type":"text","content":"I miss you"}',
  createdAt: 1,
  isRecalled: true,
  ...changes,
});
const thoughtsOf = ({ content }: LocalMessage) => JSON.parse(content).innerThoughts as string[];

beforeEach(() => {
  localStorage.clear();
  setContacts(() => [{ id: 'chat', name: 'Mio', languageCode: 'ja' }]);
});

it('restores the thoughts of recalled messages, and keeps the defaults stable', () => {
  saveRoleRecallThoughts('chat', 'known', ['oops', 'oh no']);
  const [known, unknown] = applyRoleRecallLocalState('chat', [recalled('known'), recalled('x')]);
  expect(thoughtsOf(known!)).toEqual(['oops', 'oh no']);
  expect(thoughtsOf(unknown!)).toEqual(['早すぎた', '見られてない', '平気なフリ']);

  setContacts(() => [{ id: 'chat', name: 'Mio', languageCode: 'es' }]);
  const again = applyRoleRecallLocalState('chat', [recalled('x'), unknown!]);
  expect(thoughtsOf(again[0]!)).toEqual(thoughtsOf(unknown!));
  expect(again[1]).toBe(unknown);
  expect(thoughtsOf(applyRoleRecallLocalState('chat', [recalled('y')])[0]!)[0]).toBe('Too fast');
});

it('remembers which recalled messages the user has paid to view', () => {
  const peekedElsewhere = recalled('a', { isPeeked: true });
  applyRoleRecallLocalState('chat', [peekedElsewhere], { syncPeeked: true });
  markRoleRecallUnlocked('chat', 'b');
  const messages = applyRoleRecallLocalState('chat', [recalled('a'), recalled('b'), recalled('c')]);
  expect(messages.map(({ isPeeked }) => !!isPeeked)).toEqual([true, true, false]);
  expect(isRoleRecallPeeked('chat', recalled('b'))).toBe(true);
});

it.each([
  ['Theo', 'Theo'],
  ['Bartholomew', 'Bartholome...'],
  ['苏曼', '苏曼'],
  ['神崎千秋', '神崎千...'],
])('shortens the name %s to %s', (name, shown) => {
  expect(formatRoleRecallModalDisplayName(name)).toBe(shown);
});
