import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getLocalFilePrefix, isPicture, NOT_A_PICTURE, saveToLocalFile } from '@/core/media';
import { personalFeedCoverAtom, store, useAtomValue } from '@/core/state';
import { checkImage } from '@/core/uploads';
import { pickImages, releaseImage, type DrawnPicture } from '@/platform/images';
import { toast } from '@/platform/toast';
import { forgetMomentPicture } from '../store';

/** Puts a kept picture at the head of a user's feed, in place of the one before. */
function setCover(userId: string, name: string): void {
  const before = store.get(personalFeedCoverAtom)[userId];
  store.set(personalFeedCoverAtom, (covers) => ({ ...covers, [userId]: name }));
  forgetMomentPicture(before);
}

/** Answers whether the picture may be shown and is the cover now. */
async function changeCover(userId: string, uri: DrawnPicture): Promise<boolean> {
  const signal = getSessionSignal();
  try {
    const { success } = await rejectIfAborted(signal, checkImage(uri));
    if (success) setCover(userId, await saveToLocalFile(uri));
    return success;
  } finally {
    releaseImage(uri);
  }
}

/** The picture at the head of the user's own feed, which this device keeps for each account. */
export function useCover(userId: string) {
  const { t } = useTranslation();
  const name = useAtomValue(personalFeedCoverAtom)[userId];
  const [isChanging, setIsChanging] = useState(false);
  /** The picked picture, while it is cropped. */
  const [cropUri, setCropUri] = useState<string | null>(null);

  /** Says what came of it, unless the user has left meanwhile. */
  const tell = async (work: () => Promise<void>) => {
    const signal = getSessionSignal();
    try {
      await work();
    } catch (error) {
      if (!signal.aborted) tellOnce(error, t('图片处理失败，请重试'));
    }
  };

  const pickCover = () =>
    tell(async () => {
      if (!userId || isChanging) return;
      const [picked] = await pickImages();
      if (!picked) return;
      if (await isPicture(picked.uri)) setCropUri(picked.uri);
      else toast.error(t(NOT_A_PICTURE));
    });

  const takeCover = (cropped: DrawnPicture) =>
    tell(async () => {
      setCropUri(null);
      setIsChanging(true);
      try {
        if (await changeCover(userId, cropped)) {
          toast.success(t('封面已更新'), { duration: 1200 });
        } else {
          toast.error(t('图片包含敏感内容，请重新选择'));
        }
      } finally {
        setIsChanging(false);
      }
    });

  return {
    uri: getLocalFilePrefix(name),
    isChanging,
    pickCover,
    crop: { uri: cropUri, onClose: () => setCropUri(null), onConfirm: takeCover },
  };
}
