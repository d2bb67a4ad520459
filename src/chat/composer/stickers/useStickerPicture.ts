import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { checkStickerImage } from '@/ai/stickers';
import { isPicture, NOT_A_PICTURE, redrawPhoto } from '@/core/media';
import { uploadImage, type StoredFile } from '@/core/uploads';
import { showAlert } from '@/platform/alert';
import { pickImages, releaseImage, type DrawnPicture, type PickedImage } from '@/platform/images';
import { MODAL_TOAST, toast } from '@/platform/toast';
import { isAllowedSticker, isGif } from './stickerFile';

const TOO_LARGE_BYTES = 2 * 1024 * 1024;

export const STICKER_TOAST = { id: 'sticker-image-error', providerKey: MODAL_TOAST };

interface StickerPicture {
  previewUri?: string;
  isUploading: boolean;
  /** In storage, and approved. */
  file?: StoredFile;
}

/**
 * What is uploaded of a picture: a copy without what the camera wrote into it, such as the place. A
 * copy of what moves would not move.
 */
async function prepare(picked: PickedImage): Promise<DrawnPicture | undefined> {
  const { uri, mimeType } = picked;
  // No camera writes such a file.
  if (isGif(picked)) return (await isPicture(uri)) ? (uri as DrawnPicture) : undefined;
  const isTransparent = /png|webp/i.test(mimeType ?? uri);
  const copy = await redrawPhoto(uri, { isTransparent }).catch(() => undefined);
  return copy?.uri;
}

const NONE: StickerPicture = { isUploading: false };

/** The picture of a new sticker: chosen, uploaded and checked. */
export function useStickerPicture() {
  const { t } = useTranslation();
  const [picture, setPicture] = useState(NONE);
  /** What comes of an earlier choice, or of a sheet that was closed, is not wanted any more. */
  const choice = useRef(0);

  const clear = () => {
    choice.current += 1;
    setPicture(NONE);
  };

  const upload = async (picked: PickedImage) => {
    choice.current += 1;
    const own = choice.current;
    const isWanted = () => own === choice.current;
    const refuse = (text: string) => {
      if (!isWanted()) return;
      toast.error(text, STICKER_TOAST);
      clear();
    };

    setPicture({ previewUri: picked.uri, isUploading: true });
    const uri = await prepare(picked);
    if (!uri) return refuse(t(NOT_A_PICTURE));
    try {
      const { success, file } = await uploadImage(uri);
      if (!success) refuse(t('图片上传失败，请重试'));
      else if (!(await checkStickerImage(file.key)).success) {
        refuse(t('图片包含敏感内容，请重新选择'));
      } else if (isWanted()) {
        setPicture({ previewUri: picked.uri, isUploading: false, file });
      }
    } catch {
      refuse(t('图片上传失败，请重试'));
    } finally {
      if (uri !== picked.uri) releaseImage(uri);
    }
  };

  const choose = async () => {
    const opened = choice.current;
    const [picked] = await pickImages();
    if (!picked || opened !== choice.current) return;
    if (!isAllowedSticker(picked)) {
      showAlert(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF、GIF 格式的图片'));
    } else if (picked.fileSize && picked.fileSize >= TOO_LARGE_BYTES) {
      showAlert(t('图片太大啦，请选择更小的图片'));
    } else {
      await upload(picked);
    }
  };

  return { ...picture, choose, clear };
}
