import { router, useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { logger } from '@/core/diagnostics';
import { isPicture, NOT_A_PICTURE } from '@/core/media';
import { pickedPhotosAtom, store } from '@/core/state';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';
import { useIsOpen } from '@/ui/kit/useIsOpen';
import { checkBatch, isTooLarge } from './checkBatch';

const CHECK_TOAST = { id: 'checkImage' };

const TOO_LARGE = '图片太大啦，请选择更小的图片';

/**
 * Brings new pictures in: from the library to the screen on which they are looked through, and from
 * there to the server. Returns what opens the library.
 */
export function useNewBackgrounds(onAccepted: (uris: string[]) => void) {
  const { t } = useTranslation();
  const isUploading = useRef(false);
  const isOpen = useIsOpen();
  const begin = useScreenWork();

  useEffect(() => {
    // A batch that nobody took may belong to another role.
    store.set(pickedPhotosAtom, null);
    return () => {
      if (isUploading.current) toast.dismiss(CHECK_TOAST.id);
    };
  }, []);

  const check = async (uris: string[]) => {
    toast.loading(t('加载中...'), CHECK_TOAST);
    try {
      const { accepted, hasTooLarge, hasUnreadable } = await checkBatch(uris);
      if (!isOpen.current) return;
      const reasons = [
        ...(hasTooLarge ? [t(TOO_LARGE)] : []),
        ...(hasUnreadable ? [t(NOT_A_PICTURE)] : []),
      ];
      if (accepted.length === 0) {
        toast.error(reasons[0] ?? t('图片包含敏感内容，请重新选择'), CHECK_TOAST);
        return;
      }
      toast.success(t('切换成功'), CHECK_TOAST);
      for (const reason of reasons) toast.error(reason);
      onAccepted(accepted);
    } catch (error) {
      if (!isOpen.current) return;
      logger.warning('Failed to check role background images:', error);
      toast.error(t('图片上传失败，请重试'), CHECK_TOAST);
    }
  };

  const takeBatch = useEffectEvent(async () => {
    const batch = store.get(pickedPhotosAtom);
    if (batch?.status !== 'done' || batch.uris.length === 0) return;
    store.set(pickedPhotosAtom, null);
    isUploading.current = true;
    await check(batch.uris);
    isUploading.current = false;
  });
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isFocused) void takeBatch();
  }, [isFocused]);

  return async (limit: number) => {
    if (isUploading.current) {
      toast(t('图片正在上传中，请耐心等待'), { id: 'roleBackgroundUploading' });
      return;
    }
    const { isHere } = begin();
    try {
      const pictures = await pickImages({ limit: Math.max(1, limit) });
      const uris: string[] = [];
      const reasons = new Set<string>();
      for (const picture of pictures) {
        if (!picture.uri) continue;
        if (await isTooLarge(picture)) reasons.add(TOO_LARGE);
        else if (!(await isPicture(picture.uri))) reasons.add(NOT_A_PICTURE);
        else uris.push(picture.uri);
      }
      for (const reason of reasons) toast.error(t(reason));
      if (uris.length === 0) return;
      if (isHere()) {
        store.set(pickedPhotosAtom, { status: 'preview', uris });
        router.push('/chat/photo-picker');
      }
    } catch (error) {
      logger.error('select role background images error', error);
      toast.error(t('图片处理失败，请重试'));
    }
  };
}
