import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { serializePromptEvaluationCases } from '../cases/casesJson';
import { createPromptEvaluationCase } from '../cases/createPromptEvaluationCase';
import { getStoredTestCasesJson, loadTestCases } from '../cases/storedCases';
import { duplicateTestCase, saveEditedTestCase } from './caseActions';

test('copying and editing a case keep cases that were added to the stored text by hand', async () => {
  const [shown, added] = ['shown', 'added'].map((id) => createPromptEvaluationCase(id));
  SyncStorage.setItem(
    STORAGE_KEYS.PROMPT_EVALUATION_CASES,
    serializePromptEvaluationCases([shown!, added!]),
  );
  await duplicateTestCase(shown!);
  expect(saveEditedTestCase(JSON.stringify({ ...shown, id: 'edited' }), 'shown')).toBeUndefined();
  expect(saveEditedTestCase('{}', 'added')).toBe('case.id 必須是非空字串');
  expect(loadTestCases(getStoredTestCasesJson()).cases.map(({ id }) => id)).toEqual([
    'edited',
    'added',
    expect.stringMatching(/^shown-copy-/),
  ]);
});
