import { useMemo } from 'react';
import { createRecognition, type RecognitionInput } from './createRecognition';
import type { Recognition } from './types';

/** The same functions for as long as what they are made of stays the same. */
export function useRecognitionHandlers({
  updateRecognitionMessage,
  refetchAssets,
  handleGenerateWithReplyMode,
  languageCode,
  removeLocalMessage,
}: RecognitionInput): Recognition {
  return useMemo(
    () =>
      createRecognition({
        updateRecognitionMessage,
        refetchAssets,
        handleGenerateWithReplyMode,
        languageCode,
        removeLocalMessage,
      }),
    [
      updateRecognitionMessage,
      refetchAssets,
      handleGenerateWithReplyMode,
      languageCode,
      removeLocalMessage,
    ],
  );
}
