import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import {
  resolveImageUri,
  INVALID_IMAGE_TEXT,
  isReadableImage,
  saveToLocalFile,
} from '@/core/media';
import { atomStore, personalFeedCoverAtom, useAtomValue } from '@/core/state';
import { checkImage } from '@/core/uploads';
import { pickImages, revokeBrowserImageUrl, type MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { deleteMomentImageIfUnused } from '../store';

/** Replaces the user's cover with a file that the app has saved, and deletes the old file. */
function setCover(userId: string, imageName: string): void {
  const oldImageName = atomStore.get(personalFeedCoverAtom)[userId];
  atomStore.set(personalFeedCoverAtom, (covers) => ({ ...covers, [userId]: imageName }));
  deleteMomentImageIfUnused(oldImageName);
}

/** Resolves to whether moderation has approved the image. */
async function setCoverIfApproved(userId: string, uri: MetadataFreeImageUri): Promise<boolean> {
  const signal = getSessionSignal();
  try {
    const { success: isAccepted } = await rejectIfAborted(signal, checkImage(uri));
    if (isAccepted) {
      // Save the cover even if the user signs out now, because each account keeps its cover.
      const imageName = await saveToLocalFile(uri);
      setCover(userId, imageName);
    }
    return isAccepted;
  } finally {
    // Browsers keep the cropped image in memory until its URL is revoked.
    revokeBrowserImageUrl(uri);
  }
}

/**
 * Provides the cover image of the user's own feed, and functions to change it. The image is stored
 * only on this device, separately for each account.
 */
export function usePersonalFeedCover(userId: string) {
  const { t } = useTranslation();
  const coverName = useAtomValue(personalFeedCoverAtom)[userId];
  const [isChanging, setIsChanging] = useState(false);
  /**
   * The URI of the picked image while the user is cropping it. In browsers, this URI refers to the
   * file on the disk and uses no memory, so it need not be revoked.
   */
  const [cropUri, setCropUri] = useState<string | null>(null);

  /** Runs a task. If it fails, shows a toast, unless the user has signed out. Never rejects. */
  const runOrShowError = async (task: () => Promise<void>): Promise<void> => {
    const signal = getSessionSignal();
    try {
      await task();
    } catch (error) {
      if (!signal.aborted) showErrorToast(error, t('图片处理失败，请重试'));
    }
  };

  /** Lets the user choose an image, and then opens the crop editor. */
  const pickCover = () =>
    runOrShowError(async () => {
      if (!userId || isChanging) return;
      const [picked] = await pickImages();
      if (!picked) return;
      const isReadable = await isReadableImage(picked.uri);
      if (isReadable) setCropUri(picked.uri);
      else toast.error(t(INVALID_IMAGE_TEXT));
    });

  const saveCover = (croppedUri: MetadataFreeImageUri) =>
    runOrShowError(async () => {
      setCropUri(null);
      setIsChanging(true);
      try {
        const save = setCoverIfApproved(userId, croppedUri);
        const isAccepted = await rejectIfAborted(getSessionSignal(), save);
        if (isAccepted) toast.success(t('封面已更新'), { duration: 1200 });
        else toast.error(t('图片包含敏感内容，请重新选择'));
      } finally {
        setIsChanging(false);
      }
    });

  return {
    uri: resolveImageUri(coverName),
    isChanging,
    pickCover,
    crop: { uri: cropUri, onClose: () => setCropUri(null), onConfirm: saveCover },
  };
}
