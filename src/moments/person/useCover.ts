import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { startSessionWork } from '@/core/events';
import {
  getLocalFilePrefix,
  isPicture,
  NOT_A_PICTURE,
  redrawPhoto,
  saveToLocalFile,
} from '@/core/media';
import { personalFeedCoverAtom, store, useAtomValue } from '@/core/state';
import { checkImage } from '@/core/uploads';
import { pickImages, releaseImage } from '@/platform/images';
import { toast } from '@/platform/toast';
import { forgetMomentPicture } from '../store';

/** Puts a kept picture at the head of a user's feed, in place of the one before. */
function setCover(userId: string, name: string): void {
  const before = store.get(personalFeedCoverAtom)[userId];
  store.set(personalFeedCoverAtom, (covers) => ({ ...covers, [userId]: name }));
  forgetMomentPicture(before);
}

/** Answers whether the picture may be shown and is the cover now. */
async function changeCover(userId: string, uri: string): Promise<boolean> {
  const { during } = startSessionWork();
  const photo = await redrawPhoto(uri);
  try {
    const { success } = await during(checkImage(photo.uri));
    if (success) setCover(userId, await saveToLocalFile(photo.uri));
    return success;
  } finally {
    releaseImage(photo.uri);
  }
}

/** The picture at the head of the user's own feed, which this device keeps for each account. */
export function useCover(userId: string) {
  const { t } = useTranslation();
  const name = useAtomValue(personalFeedCoverAtom)[userId];
  const [isChanging, setIsChanging] = useState(false);

  const pickCover = async () => {
    if (!userId || isChanging) return;
    const { isOutlived } = startSessionWork();
    try {
      const [picked] = await pickImages({ crop: true, aspect: [16, 9], quality: 0.95 });
      if (!picked) return;
      setIsChanging(true);
      if (!(await isPicture(picked.uri))) {
        toast.error(t(NOT_A_PICTURE));
      } else if (await changeCover(userId, picked.uri)) {
        toast.success(t('封面已更新'), { duration: 1200 });
      } else {
        toast.error(t('图片包含敏感内容，请重新选择'));
      }
    } catch (error) {
      if (!isOutlived()) tellOnce(error, t('图片处理失败，请重试'));
    } finally {
      setIsChanging(false);
    }
  };

  return { uri: getLocalFilePrefix(name), isChanging, pickCover };
}
