import { useState } from 'react';
import { uploadSticker, useRemoteStickers } from '@/ai/stickers';
import { getStringOrEmpty } from '@/core/app';
import { reportError, runInBackground } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { toCustomStickerName } from './stickerFile';
import { STICKER_DESCRIPTION_ERROR_TOAST } from './useSaveSticker';
import { STICKER_IMAGE_ERROR_TOAST, useStickerImageUpload } from './useStickerImageUpload';

/**
 * Returns the state of the modal in which the user creates a custom sticker, and a function that
 * saves the sticker.
 */
export function useStickerCreation() {
  const { refetchStickers } = useRemoteStickers();
  const [visible, setVisible] = useState(false);
  const [description, setDescription] = useState('');
  const { previewUri, isUploading, file, choose, clear } = useStickerImageUpload();

  /**
   * Sends the new sticker to the server. The modal calls this after moderation has approved the image
   * and the description. Resolves to whether the sticker is saved. Never rejects.
   */
  const saveApprovedSticker = async (): Promise<boolean> => {
    if (!file) return false;
    // The server expects the name in `name` and in `description`. If there is no hash or file
    // extension, the server expects an empty text.
    const name = toCustomStickerName(description);
    const { key, hash, ext } = file;
    try {
      const sticker = await uploadSticker({
        name,
        description: name,
        key,
        hash: getStringOrEmpty(hash),
        type: getStringOrEmpty(ext),
      });
      void refetchStickers();
      return Boolean(sticker);
    } catch (error) {
      reportError(error, { module: 'stickers', operation: 'upload' });
      return false;
    }
  };

  return {
    open: () => setVisible(true),
    modalProps: {
      visible,
      description,
      previewUri,
      isUploading,
      onDescriptionChange: setDescription,
      onUploadPress: () =>
        runInBackground(choose(), { module: 'stickers', operation: 'choose image' }),
      onConfirm: saveApprovedSticker,
      onClose() {
        [STICKER_IMAGE_ERROR_TOAST, STICKER_DESCRIPTION_ERROR_TOAST].forEach(({ id }) =>
          toast.dismiss(id),
        );
        setVisible(false);
        setDescription('');
        clear();
      },
    },
  };
}
