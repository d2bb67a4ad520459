import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import {
  getLocalFilePrefix,
  isAllowedUnderstandImage,
  isPicture,
  NOT_A_PICTURE,
  saveToLocalFile,
} from '@/core/media';
import { files } from '@/platform/files';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useIsOpen } from '@/ui/kit/useIsOpen';

function forgetPicture(name: string | null): void {
  const uri = getLocalFilePrefix(name);
  if (uri) files.delete(uri).catch(() => undefined);
}

/** The picture of a draft: a file of the app's own, since the picker's does not outlive a reload. */
export function useDraftPicture(
  imageUri: string | null,
  change: (changes: { imageUri: string | null }) => void,
) {
  const { t } = useTranslation();
  const isOpen = useIsOpen();

  function setPicture(name: string | null): void {
    forgetPicture(imageUri);
    change({ imageUri: name });
  }

  async function pickImage(): Promise<void> {
    try {
      const [picked] = await pickImages();
      if (!picked) return;
      if (!isAllowedUnderstandImage(picked)) {
        toast.error(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
        return;
      }
      if (!(await isPicture(picked.uri))) {
        toast.error(t(NOT_A_PICTURE));
        return;
      }
      const name = await saveToLocalFile(picked.uri);
      if (isOpen.current) setPicture(name);
      else forgetPicture(name);
    } catch (error) {
      tellOnce(error, t('图片处理失败，请重试'));
    }
  }
  return { pickImage, removeImage: () => setPicture(null) };
}
