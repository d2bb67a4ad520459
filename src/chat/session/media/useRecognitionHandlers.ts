import { useMemo } from 'react';
import { createRecognition, type RecognitionInput } from './createRecognition';
import type { Recognition } from './types';

/** Returns the same functions as long as the inputs stay the same. */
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
