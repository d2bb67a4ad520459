import { useMemo } from 'react';
import { createMediaToTextHandlers } from './createMediaToTextHandlers';
import type { MediaToTextHandlers, MediaToTextInput } from './types';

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
}: MediaToTextInput): MediaToTextHandlers {
  return useMemo(
    () =>
      createMediaToTextHandlers({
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
