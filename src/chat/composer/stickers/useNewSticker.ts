import { useState } from 'react';
import { uploadSticker, useRemoteStickers } from '@/ai/stickers';
import { toText } from '@/core/app';
import { reportError } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { DESCRIPTION_TOAST } from './CustomStickerModal';
import { toOwnStickerName } from './stickerFile';
import { STICKER_TOAST, useStickerPicture } from './useStickerPicture';

/** The sheet in which the user makes a sticker, and what comes of it. */
export function useNewSticker() {
  const { refetchStickers } = useRemoteStickers();
  const [visible, setVisible] = useState(false);
  const [description, setDescription] = useState('');
  const { previewUri, isUploading, file, choose, clear } = useStickerPicture();

  const empty = () => {
    setVisible(false);
    setDescription('');
    clear();
  };

  const save = async (): Promise<boolean> => {
    if (!file) return false;
    const name = toOwnStickerName(description);
    const { key, hash, ext } = file;
    try {
      const sticker = await uploadSticker({
        name,
        description: name,
        key,
        hash: toText(hash),
        type: toText(ext),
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
    sheet: {
      visible,
      description,
      previewUri,
      isUploading,
      onDescriptionChange: setDescription,
      onUploadPress: () => void choose(),
      onConfirm: save,
      onClose() {
        [STICKER_TOAST, DESCRIPTION_TOAST].forEach(({ id }) => toast.dismiss(id));
        empty();
      },
    },
  };
}
