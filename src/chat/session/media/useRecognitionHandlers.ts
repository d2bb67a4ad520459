import { useMemo } from 'react';
import { createMediaToTextConverter } from './createMediaToTextConverter';
import type { MediaToTextConverter, MediaToTextConverterOptions } from './types';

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
}: MediaToTextConverterOptions): MediaToTextConverter {
  return useMemo(
    () =>
      createMediaToTextConverter({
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
