import { act, renderHook } from '@testing-library/react-native';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { serializePromptEvaluationCases } from '../cases/casesJson';
import { createPromptEvaluationCase } from '../cases/createPromptEvaluationCase';
import { saveCases } from '../cases/storedCases';
import { usePromptEvaluationCases } from './usePromptEvaluationCases';

test('copying and editing a case keep cases that were added to the stored text by hand', async () => {
  const [shown, added] = ['shown', 'added'].map((id) => createPromptEvaluationCase(id));
  saveCases([shown!]);
  const { result } = renderHook(usePromptEvaluationCases);
  const { copy, saveEditedOrThrow } = result.current;
  SyncStorage.setItem(
    STORAGE_KEYS.PROMPT_EVALUATION_CASES,
    serializePromptEvaluationCases([shown!, added!]),
  );

  await act(() => copy(shown!));
  act(() => saveEditedOrThrow(JSON.stringify({ ...shown, id: 'edited' }), 'shown'));
  expect(result.current.cases.map(({ id }) => id)).toEqual([
    'edited',
    'added',
    expect.stringMatching(/^shown-copy-/),
  ]);
});
