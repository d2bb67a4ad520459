import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { uploadSticker, useRemoteStickers } from '@/ai/stickers';
import { reportError } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { DESCRIPTION_TOAST } from './CustomStickerModal';
import { toOwnStickerName } from './stickerFile';
import { STICKER_TOAST, useStickerPicture } from './useStickerPicture';

const toText = (value: unknown): string => (typeof value === 'string' ? value : '');

/** The sheet in which the user makes a sticker, and what comes of it. */
export function useNewSticker() {
  const { t } = useTranslation();
  const { refetchStickers } = useRemoteStickers();
  const [visible, setVisible] = useState(false);
  const [description, setDescription] = useState('');
  const { previewUri, isUploading, file, choose, clear } = useStickerPicture();
  const isSaving = useRef(false);

  const empty = () => {
    setVisible(false);
    setDescription('');
    clear();
  };

  const save = async () => {
    if (isSaving.current || !file) return;
    isSaving.current = true;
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
      if (sticker) empty();
      else toast.error(t('表情包上传失败，请重试'), STICKER_TOAST);
    } catch (error) {
      reportError(error, { module: 'stickers', operation: 'upload' });
      toast.error(t('表情包上传失败，请重试'), STICKER_TOAST);
    } finally {
      isSaving.current = false;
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
