/*
 * Tests the way of a test case from JSON text through validation, storage, editing and copying.
 * The tables of invalid input fix the exact error texts, since these tell the user which field to
 * correct. The storage tests go through the real `SyncStorage`, so they also check which keys are
 * written.
 */
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { parsePromptEvaluationCasesJson, serializePromptEvaluationCases } from './casesJson';
import { createPromptEvaluationCase } from './createPromptEvaluationCase';
import { copyPromptEvaluationCase, replaceOrAddPromptEvaluationCase } from './editCases';
import { parsePromptEvaluationCase } from './parsePromptEvaluationCase';
import { changeStoredTestCases, getStoredTestCasesJson, loadTestCases } from './storedCases';

const KEY = STORAGE_KEYS.PROMPT_EVALUATION_CASES;
const USER_MESSAGE = { role: 'user', content: 'hi' };
/**
 * Has just the fields that a case needs to be valid, so each row below can break one thing at a
 * time.
 */
const minimalCase = {
  id: 'a',
  name: 'A',
  contact: { id: 'role', name: 'Mika' },
  profile: { id: 'me' },
  messages: [USER_MESSAGE],
};

// One row has two faults, no messages and a `repeat` of 9. It expects the error about the
// messages, so it also fixes the order of the checks.
it.each([
  [null, 'case 必須是物件'],
  [{ ...minimalCase, id: ' ' }, 'case.id 必須是非空字串'],
  [{ ...minimalCase, contact: { id: 'role' } }, 'case.contact.name 必須是非空字串'],
  [{ ...minimalCase, settings: null }, 'case.settings 必須是物件'],
  [
    { ...minimalCase, settings: { rateLimitedTypes: [1] } },
    'case.settings.rateLimitedTypes 必須是字串陣列',
  ],
  [
    { ...minimalCase, stickers: [{ id: 's', name: 'S' }, { id: 's' }] },
    'case.stickers[1].name 必須是非空字串',
  ],
  [{ ...minimalCase, moments: null }, 'case.moments 必須是陣列'],
  [{ ...minimalCase, messages: [], settings: { repeat: 9 } }, 'messages 至少需要一筆訊息'],
  [
    { ...minimalCase, messages: [{ ...USER_MESSAGE, role: 'assistant' }] },
    'messages 至少需要一筆 user 訊息',
  ],
  [
    { ...minimalCase, messages: [USER_MESSAGE, { role: 'bot' }] },
    'messages[1].role 必須是 user、assistant 或 system',
  ],
  [
    { ...minimalCase, settings: { memoryCount: 101 } },
    'case.settings.memoryCount 必須是 1～100 的整數',
  ],
  [{ ...minimalCase, settings: { isAsyncTurn: null } }, 'case.settings.isAsyncTurn 必須是布林值'],
  [
    { ...minimalCase, settings: { pendingEvents: [{ type: 'x' }] } },
    'case.settings.pendingEvents[0].type 不支援',
  ],
  [{ ...minimalCase, settings: { repeat: 0 } }, 'case.settings.repeat 必須是 1～5 的整數'],
])('the error of an invalid case names the field: %j', (value, errorText) => {
  // An Error object makes Jest compare the whole message. A plain string would also accept a
  // message that merely contains it.
  expect(() => parsePromptEvaluationCase(value)).toThrow(new Error(errorText));
});

it('adds default values, and keeps unknown fields of the role and the messages', () => {
  // The settings below have no `memoryCount`, so the role's value of 50 is expected there. `mood`
  // stands for a field that the parser does not know.
  const contact = { ...minimalCase.contact, memoryCount: 50, mood: 'calm' };
  // The empty id is replaced by one made from the case id and the message's position, and the
  // missing time by a fixed one. The second message keeps its own values.
  const messages = [
    { ...USER_MESSAGE, id: '', blockedWhenSent: true },
    { ...USER_MESSAGE, id: 'own', createdAt: 5 },
  ];
  // `extraContext: null` counts as not given, so the expected settings lack it.
  const settings = { repeat: 2.0, extraContext: null };
  expect(parsePromptEvaluationCase({ ...minimalCase, contact, messages, settings })).toEqual({
    ...minimalCase,
    contact,
    profile: { id: 'me', avatar: '' },
    messages: [
      { ...USER_MESSAGE, id: 'a-message-1', createdAt: 1_700_000_000_000, blockedWhenSent: true },
      { ...USER_MESSAGE, id: 'own', createdAt: 5 },
    ],
    settings: {
      memoryCount: 50,
      isAsyncTurn: false,
      rateLimitedTypes: [],
      isFirstAsyncTurnToday: false,
      repeat: 2,
      repairInvalidResponse: false,
    },
  });
});

// Covers broken JSON, a wrong outer shape, an invalid case and a repeated id. Errors inside a case
// start with its index, counted from 0, so the second case is `cases[1]`.
it.each([
  ['{', 'JSON 格式錯誤'],
  ['null', 'JSON 必須是測試集陣列或包含 cases 陣列的物件'],
  ['{"version":1}', 'JSON 必須是測試集陣列或包含 cases 陣列的物件'],
  [
    JSON.stringify([minimalCase, { ...minimalCase, id: 'b', name: 1 }]),
    'cases[1].name 必須是非空字串',
  ],
  [JSON.stringify({ version: 2, cases: [minimalCase, minimalCase] }), '測試集 id 重複：a'],
])('rejects an invalid file: %s', (text, errorText) => {
  expect(() => parsePromptEvaluationCasesJson(text)).toThrow(new Error(errorText));
});

describe('stored cases', () => {
  // Reads the text again on each call, so the result reflects what is stored at that moment.
  const load = () => loadTestCases(getStoredTestCasesJson());
  beforeEach(() => localStorage.clear());

  it('are saved and loaded', () => {
    // With nothing stored, loading gives the built-in example.
    expect(load().cases.map(({ id }) => id)).toEqual(['prompt-eval-basic-chat']);
    const cases = [createPromptEvaluationCase('mine', 'Mine')];
    changeStoredTestCases(() => cases);
    expect(load()).toEqual({ cases });
    expect(SyncStorage.getItem(KEY)).toBe(serializePromptEvaluationCases(cases));
    // No other key may exist: a backup is made just for text that cannot be read.
    expect(SyncStorage.getAllKeys()).toEqual([KEY]);
  });

  it('are backed up before the next save if they cannot be read', () => {
    SyncStorage.setItem(KEY, '{"cases": [a week of work');
    expect(load().failure).toEqual({ error: new Error('JSON 格式錯誤') });
    changeStoredTestCases(() => [createPromptEvaluationCase('new')]);
    // The second save replaces readable text, so it must leave the backup of the unreadable text
    // as it is.
    changeStoredTestCases(() => [createPromptEvaluationCase('newer')]);
    expect(load().cases[0]!.id).toBe('newer');
    expect(SyncStorage.getItem(`${KEY}_unreadable`)).toBe('{"cases": [a week of work');
  });
});

describe('saving an edited case', () => {
  const cases = ['a', 'b'].map((id) => createPromptEvaluationCase(id));
  // `id` is the one in the edited JSON, and `openedId` the one that the case had when the editor
  // opened.
  const getIdsAfterSaving = (id: string, openedId: string) =>
    replaceOrAddPromptEvaluationCase(cases, JSON.stringify({ ...minimalCase, id }), openedId).map(
      (testCase) => testCase.id,
    );

  it('replaces the opened case even if its id has changed, and adds new cases at the end', () => {
    // Case "a" was renamed to "z" and keeps its place at the front.
    expect(getIdsAfterSaving('z', 'a')).toEqual(['z', 'b']);
    expect(getIdsAfterSaving('b', 'b')).toEqual(['a', 'b']);
    expect(getIdsAfterSaving('c', 'new')).toEqual(['a', 'b', 'c']);
  });

  it('rejects the id of another case', () => {
    expect(() => getIdsAfterSaving('b', 'a')).toThrow('測試集 id 已存在：b');
    // A new case must not overwrite an existing one either.
    expect(() => getIdsAfterSaving('b', 'new')).toThrow('測試集 id 已存在：b');
  });
});

it('copies a case with new ids for the role, the user and the messages', () => {
  // The new ids contain the current time, so the clock is fixed at 7 to make them predictable.
  jest.spyOn(Date, 'now').mockReturnValue(7);
  const copy = copyPromptEvaluationCase(createPromptEvaluationCase('a', 'A'));
  expect(copy).toMatchObject({
    id: 'a-copy-7',
    name: 'A 副本',
    contact: { id: 'a-role-copy-7' },
    profile: { id: 'a-user-copy-7' },
    messages: [{ id: 'a-copy-7-message-1' }, { id: 'a-copy-7-message-2' }],
  });
});
