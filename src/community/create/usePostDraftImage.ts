import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import {
  getLocalFilePrefix,
  INVALID_IMAGE_TEXT,
  isAllowedUnderstandImage,
  isReadableImage,
  saveToLocalFile,
} from '@/core/media';
import { files } from '@/platform/files';
import { pickImages, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useOutdatedChoiceCheck } from '@/ui/kit/useOutdatedChoiceCheck';
import { useIsMounted } from '@/ui/kit/useIsMounted';

/** Never rejects. A file that cannot be deleted only takes up storage. */
function deleteImageFile(name: string | null): void {
  const uri = getLocalFilePrefix(name);
  if (uri) files.delete(uri).catch(() => undefined);
}

/**
 * Lets the user choose or remove the image of a draft. A chosen image is copied, because the
 * original file may be gone after a restart.
 *
 * `replaceImageName` must store the name of the new file in the draft, and return the name of the
 * old file, which this hook then deletes.
 */
export function usePostDraftImage(replaceImageName: (newName: string | null) => string | null) {
  const { t } = useTranslation();
  const isOpen = useIsMounted();
  const recordChoice = useOutdatedChoiceCheck();

  function replaceImage(name: string | null): void {
    const oldName = replaceImageName(name);
    deleteImageFile(oldName);
  }

  /** Resolves to the name of the copy. If the image cannot be used, shows why in a toast. */
  async function copyUsableImage(picked: PickedImage): Promise<string | undefined> {
    if (!isAllowedUnderstandImage(picked)) {
      toast.error(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
      return undefined;
    }
    const isReadable = await isReadableImage(picked.uri);
    if (!isReadable) {
      toast.error(t(INVALID_IMAGE_TEXT));
      return undefined;
    }
    return saveToLocalFile(picked.uri);
  }

  /** Never rejects: shows a message if the image cannot be used. */
  async function pickImage(): Promise<void> {
    try {
      const [picked] = await pickImages();
      if (!picked) return;
      const choice = recordChoice();
      const name = await copyUsableImage(picked);
      if (!name) return;
      if (choice.isOutdated() || !isOpen()) {
        deleteImageFile(name);
        return;
      }
      choice.markAsShown();
      replaceImage(name);
    } catch (error) {
      showErrorToast(error, t('图片处理失败，请重试'));
    }
  }

  return { pickImage, removeImage: () => replaceImage(null) };
}
