import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { pickImages, type DrawnPicture } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useIsOpen } from '@/ui/kit/useIsOpen';

const TOAST = { id: 'checkImage' };

/** Gives the role a new face: pick a picture, crop it, have it checked. */
export function useAvatarFlow(onAccepted: (avatar: string) => void) {
  const { t } = useTranslation();
  /** The picked picture, while it is cropped. */
  const [avatarCropUri, setAvatarCropUri] = useState<string | null>(null);
  const runningCheck = useRef<Promise<void>>(undefined);
  const isOpen = useIsOpen();
  const opensAlbumAgain = useRef(false);

  useEffect(
    () => () => {
      // Nobody waits for the picture any more.
      if (runningCheck.current) toast.dismiss(TOAST.id);
    },
    [],
  );

  const openAvatarAlbum = async () => {
    try {
      const [picture] = await pickImages();
      if (picture?.uri) setAvatarCropUri(picture.uri);
    } catch (error) {
      logger.error('select role avatar error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };

  /** `isAwaited`: whether the user still waits for this face, and has not chosen another one. */
  const checkAvatar = async (uri: DrawnPicture, isAwaited: () => boolean) => {
    toast.loading(t('加载中...'), TOAST);
    try {
      const { success, imageUrl } = await checkImage(uri);
      if (!isAwaited()) return;
      if (success && imageUrl) {
        onAccepted(imageUrl);
        toast.success(t('切换成功'), TOAST);
      } else {
        toast.error(t('图片包含敏感内容，请重新选择'), TOAST);
      }
    } catch (error) {
      if (!isAwaited()) return;
      logger.warning('Failed to check role avatar:', error);
      toast.error(t('图片处理失败，请重试'), TOAST);
    }
  };

  return {
    openAvatarAlbum,
    cropModal: {
      uri: avatarCropUri,
      /** Back to the album, from a press: a browser opens its file chooser for nothing less. */
      onCancel: () => {
        setAvatarCropUri(null);
        // The album of iOS does not open above a screen that is still sliding away.
        if (isIos) opensAlbumAgain.current = true;
        else void openAvatarAlbum();
      },
      onClose: () => setAvatarCropUri(null),
      onClosed: () => {
        if (!opensAlbumAgain.current) return;
        opensAlbumAgain.current = false;
        void openAvatarAlbum();
      },
      onConfirm: (uri: DrawnPicture) => {
        setAvatarCropUri(null);
        const isNewest = () => runningCheck.current === check;
        const check: Promise<void> = checkAvatar(uri, () => isOpen.current && isNewest()).finally(
          () => {
            if (isNewest()) runningCheck.current = undefined;
          },
        );
        runningCheck.current = check;
      },
    },
    /** While a new face is checked, what to wait for before the role can be saved with it. */
    getRunningCheck: () => runningCheck.current,
  };
}
