import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isIos } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { checkImage } from '@/core/uploads';
import { pickImages, type MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';

const AVATAR_CHECK_TOAST = { id: 'checkImage' };

interface AvatarCheck {
  /** Aborted when the check has ended, or when its result must be ignored. */
  controller: AbortController;
  end: Promise<void>;
}

/**
 * Uploads new avatars to the server, which checks them. Ignores the result if the user picks another
 * avatar or closes the screen in the meantime.
 */
function useAvatarModeration(onAccepted: (avatar: string) => void) {
  const { t } = useTranslation();
  // Call the newest `onAccepted`, because the form may change during the check.
  const callbacks = useStableCallbacks({ onAccepted });
  const latestCheck = useRef<AvatarCheck>(undefined);
  const getRunningCheck = (): AvatarCheck | undefined =>
    latestCheck.current?.controller.signal.aborted ? undefined : latestCheck.current;

  useEffect(
    () => () => {
      const runningCheck = getRunningCheck();
      if (!runningCheck) return;
      runningCheck.controller.abort();
      toast.dismiss(AVATAR_CHECK_TOAST.id);
    },
    [],
  );

  /** Never rejects: shows an error toast if the avatar is refused or a request fails. */
  const checkAvatar = async (uri: MetadataFreeImageUri, signal: AbortSignal): Promise<void> => {
    toast.loading(t('加载中...'), AVATAR_CHECK_TOAST);
    try {
      const { success, imageUrl } = await checkImage(uri);
      if (signal.aborted) return;
      if (success && imageUrl) {
        callbacks.onAccepted(imageUrl);
        toast.success(t('切换成功'), AVATAR_CHECK_TOAST);
      } else {
        toast.error(t('图片包含敏感内容，请重新选择'), AVATAR_CHECK_TOAST);
      }
    } catch (error) {
      if (signal.aborted) return;
      logger.warning('Failed to check role avatar:', error);
      toast.error(t('图片处理失败，请重试'), AVATAR_CHECK_TOAST);
    }
  };

  const startCheck = (uri: MetadataFreeImageUri): void => {
    getRunningCheck()?.controller.abort();
    const controller = new AbortController();
    const end = checkAvatar(uri, controller.signal).finally(() => controller.abort());
    latestCheck.current = { controller, end };
  };

  return { startCheck, getRunningCheck };
}

/**
 * Lets the user pick and crop a new avatar, which the server then checks. `onAccepted` receives the
 * URL of the uploaded avatar.
 */
export function useAvatarPicker(onAccepted: (avatar: string) => void) {
  const { t } = useTranslation();
  /** The picked photo while the user crops it. */
  const [avatarCropUri, setAvatarCropUri] = useState<string | null>(null);
  const opensAlbumWhenClosed = useRef(false);
  const { startCheck, getRunningCheck } = useAvatarModeration(onAccepted);

  const openAvatarAlbum = async (): Promise<void> => {
    try {
      const [photo] = await pickImages();
      if (photo?.uri) setAvatarCropUri(photo.uri);
    } catch (error) {
      logger.error('select role avatar error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };

  return {
    openAvatarAlbum,
    cropModal: {
      uri: avatarCropUri,
      onBackToAlbum: () => {
        setAvatarCropUri(null);
        // iOS cannot open the album while the modal is still closing, so open it when the modal has
        // closed.
        if (isIos) opensAlbumWhenClosed.current = true;
        else void openAvatarAlbum();
      },
      onEscape: () => setAvatarCropUri(null),
      onClosed: () => {
        if (!opensAlbumWhenClosed.current) return;
        opensAlbumWhenClosed.current = false;
        void openAvatarAlbum();
      },
      onConfirm: (uri: MetadataFreeImageUri) => {
        setAvatarCropUri(null);
        startCheck(uri);
      },
    },
    /** If a new avatar is being checked, returns a promise that resolves after the check. */
    getRunningCheck: () => getRunningCheck()?.end,
  };
}
