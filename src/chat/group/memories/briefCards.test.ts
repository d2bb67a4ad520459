import { getAiJson } from '@/ai';
import { abortAllRunningTasksOfSession } from '@/core/events';
import { getContacts, setContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { buildFallbackBriefCard, ensureBriefCards } from '.';

jest.mock('@/core/diagnostics', () => ({
  logger: { log: jest.fn(), warning: jest.fn(), error: jest.fn() },
  reportError: jest.fn(),
}));
jest.mock('@/ai', () => ({ ...jest.requireActual('@/ai'), getAiJson: jest.fn() }));
const ask = jest.mocked(getAiJson);

const mio: Contact = { id: 'mio', name: 'Mio', speakingStyle: '嘴硬' };
const cards = () => getContacts().map(({ groupBriefCard }) => groupBriefCard);

beforeEach(() => {
  jest.useFakeTimers();
  ask.mockReset().mockResolvedValue(' 愛逞強的女孩 ');
  setContacts(() => [mio, { id: 'shen', name: '林深', groupBriefCard: '花店老闆' }]);
});
afterEach(() => jest.useRealTimers());

test('a description from the role’s settings is short and has no truncated emoji', () => {
  expect(buildFallbackBriefCard({ id: 'a', name: 'A' })).toBe('A');
  const wordy = { ...mio, commonExpressions: 'x'.repeat(30), aiPersona: `${'y'.repeat(99)}😀` };
  expect(buildFallbackBriefCard(wordy)).toBe(`Mio。嘴硬。${'x'.repeat(30)}。${'y'.repeat(99)}`);
  expect(buildFallbackBriefCard({ ...mio, commonExpressions: 'x'.repeat(200) })).toHaveLength(150);
});

test('each role gets one description and keeps it', async () => {
  const members = ['mio', 'mio', 'shen', 'gone'].map((roleId) => ({ roleId }));
  await ensureBriefCards(members);
  await ensureBriefCards(members);
  expect(cards()).toEqual(['愛逞強的女孩', '花店老闆']);
  expect(ask).toHaveBeenCalledTimes(1);
});

test('a description is stored however long the AI needs', async () => {
  ask.mockReturnValue(new Promise((resolve) => setTimeout(resolve, 30_000, '慢慢來')));
  void ensureBriefCards([{ roleId: 'mio' }]);
  await jest.advanceTimersByTimeAsync(30_000);
  expect(cards()[0]).toBe('慢慢來');
});

test.each<[string, () => Promise<string>]>([
  ['fails', () => Promise.reject(new Error('offline'))],
  ['returns nothing', async () => ' \n'],
])('if the AI %s, the next call asks again, even if the role has changed', async (_, answer) => {
  ask.mockImplementationOnce(answer);
  await ensureBriefCards([{ roleId: 'mio' }]);
  expect(cards()[0]).toBeUndefined();

  updateRole('mio', { speakingStyle: '溫柔' });
  await ensureBriefCards([{ roleId: 'mio' }]);
  expect(cards()[0]).toBe('愛逞強的女孩');
});

test('replaces a description from an earlier version that the AI has not written', async () => {
  updateRole('mio', { groupBriefCard: 'Mio。嘴硬' });
  await ensureBriefCards([{ roleId: 'mio' }]);
  expect(cards()[0]).toBe('愛逞強的女孩');
});

test.each<[string, () => void, string | undefined]>([
  [
    'a description that was stored during the request',
    () => updateRole('mio', { groupBriefCard: '先到' }),
    '先到',
  ],
  ['the next account', abortAllRunningTasksOfSession, undefined],
])('does not change %s', async (_, meanwhile, card) => {
  ask.mockImplementation(async () => {
    meanwhile();
    return '後到';
  });
  await ensureBriefCards([{ roleId: 'mio' }]);
  expect(cards()[0]).toBe(card);
});
