import { useMemo } from 'react';
import { createRecognition } from './createRecognition';
import type { RecognitionHandlers, RecognitionInput } from './types';

/**
 * Returns the functions that upload images and recordings and convert them to text. The functions
 * change only when the inputs change.
 */
export function useRecognitionHandlers({
  updateRecognitionMessage,
  refetchAssets,
  handleGenerateWithReplyMode,
  languageCode,
  removeLocalMessage,
}: RecognitionInput): RecognitionHandlers {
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
