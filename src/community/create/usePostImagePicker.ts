import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import {
  resolveImageUri,
  INVALID_IMAGE_TEXT,
  canAiReadImage,
  isReadableImage,
  saveToLocalFile,
} from '@/core/media';
import { files } from '@/platform/files';
import { pickImages, type PickedImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useStaleImageChoiceCheck } from '@/ui/kit/useStaleImageChoiceCheck';
import { useIsMounted } from '@/ui/kit/useIsMounted';

/**
 * Deletes the file in the background. Ignores errors, because a remaining file only takes up
 * storage.
 */
export function deleteDraftImageFile(name: string | null): void {
  const uri = resolveImageUri(name);
  if (uri) files.delete(uri).catch(() => undefined);
}

/**
 * Returns functions that pick and remove the image of a post. Copies a picked image, because the
 * original file may be gone after a restart. `replaceImage` receives the file name of the copy, or
 * null if the image was removed. `replaceImage` must delete the file of the previous image.
 */
export function usePostImagePicker(replaceImage: (fileName: string | null) => void) {
  const { t } = useTranslation();
  const isOpen = useIsMounted();
  const recordChoice = useStaleImageChoiceCheck();

  /** Resolves to the file name of the copy. If the image cannot be used, shows why in a toast. */
  async function copyUsableImage(picked: PickedImage): Promise<string | undefined> {
    if (!canAiReadImage(picked)) {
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
      const fileName = await copyUsableImage(picked);
      if (!fileName) return;
      // While the image was being copied, the user may have chosen another one, removed the image
      // or left the screen.
      const canShow = isOpen() && choice.startShowing();
      if (canShow) replaceImage(fileName);
      else deleteDraftImageFile(fileName);
    } catch (error) {
      showErrorToast(error, t('图片处理失败，请重试'));
    }
  }

  function removeImage(): void {
    // Record the removal as the user's latest choice, so that an image that is still being copied
    // does not appear afterwards.
    recordChoice().startShowing();
    replaceImage(null);
  }

  return { pickImage, removeImage };
}
