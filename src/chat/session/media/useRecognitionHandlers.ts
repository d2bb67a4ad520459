import { useMemo } from 'react';
import { createRecognition, type RecognitionInput } from './createRecognition';
import type { RecognitionHandlers } from './types';

/**
 * Returns the functions that upload and recognize images and recordings. The functions change only
 * when the inputs change.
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
