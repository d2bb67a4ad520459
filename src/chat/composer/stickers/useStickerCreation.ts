import { useState } from 'react';
import { uploadSticker, useRemoteStickers } from '@/ai/stickers';
import { getStringOrEmpty } from '@/core/app';
import { reportError, runInBackground } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { toCustomStickerName } from './stickerFile';
import { STICKER_DESCRIPTION_ERROR_TOAST } from './useSaveSticker';
import { STICKER_IMAGE_ERROR_TOAST, useStickerImageUpload } from './useStickerImageUpload';

/**
 * Returns the props of the modal in which the user creates a custom sticker, and a function that
 * opens the modal.
 */
export function useStickerCreation() {
  const { refetchStickers } = useRemoteStickers();
  const [visible, setVisible] = useState(false);
  const [description, setDescription] = useState('');
  const { previewUri, isUploading, file, choose, clear } = useStickerImageUpload();

  /**
   * Sends the new sticker to the server. Resolves to whether the sticker is saved. Never rejects.
   * The modal calls this after moderation has approved both the image (`file`) and the description.
   */
  const saveApprovedSticker = async (approvedDescription: string): Promise<boolean> => {
    if (!file) return false;
    // The server expects the name in `name` and in `description`.
    const name = toCustomStickerName(approvedDescription);
    try {
      const sticker = await uploadSticker({
        name,
        description: name,
        key: file.key,
        hash: getStringOrEmpty(file.hash),
        type: getStringOrEmpty(file.ext),
      });
      void refetchStickers();
      if (!sticker) throw new Error('The server has not created the sticker');
      return true;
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
