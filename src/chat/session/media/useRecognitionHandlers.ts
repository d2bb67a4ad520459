import { useMemo } from 'react';
import { createRecognition, type RecognitionInput } from './createRecognition';
import type { Recognition } from './types';

/** Creates the recognition functions, and keeps their identity while the inputs stay the same. */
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
