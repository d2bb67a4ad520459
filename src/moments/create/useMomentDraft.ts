import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { checkLocalImage, isAllowedUnderstandImage, isPicture, NOT_A_PICTURE } from '@/core/media';
import { store } from '@/core/state';
import { showAlert } from '@/platform/alert';
import { pickImages } from '@/platform/images';
import { toast } from '@/platform/toast';
import { forgetMomentPicture } from '../store';
import { isWebAddress } from '../store/keepPicture';
import { keepPhoto } from './keepPhoto';
import { readDraft, saveDraft, type MomentContent } from './momentDraft';
import { isPostingAtom } from './usePosting';

/** What is being written, kept with every change. */
export function useMomentDraft() {
  const { t } = useTranslation();
  const [content, setContent] = useState(readDraft);
  const [isAdding, setIsAdding] = useState(false);
  const latest = useRef(content);
  const isOpen = useRef(true);

  const show = useCallback((next: MomentContent) => {
    latest.current = next;
    setContent(next);
  }, []);
  const change = useCallback(
    (changes: Partial<MomentContent>) => {
      show({ ...latest.current, ...changes });
      saveDraft(latest.current);
    },
    [show],
  );
  const setImage = useCallback(
    (image: string | undefined) => {
      const before = latest.current.image;
      change({ image });
      forgetMomentPicture(before);
    },
    [change],
  );

  // A post can still be under way when the user comes back, and take the draft with it.
  const [cameDuringPost] = useState(() => store.get(isPostingAtom));
  useEffect(
    () => (cameDuringPost ? store.sub(isPostingAtom, () => show(readDraft())) : undefined),
    [cameDuringPost, show],
  );

  useEffect(() => {
    isOpen.current = true;
    const { text, image } = latest.current;
    const restore = async () => {
      if (image && !isWebAddress(image) && !(await checkLocalImage(image))) {
        if (isOpen.current && latest.current.image === image) change({ image: undefined });
        if (!text) return;
      }
      toast.success(t('已恢复草稿'), { duration: 2000 });
    };
    if (!cameDuringPost && (text || image)) void restore();
    return () => {
      isOpen.current = false;
    };
    // eslint-disable-next-line react-hooks/exhaustive-deps -- The draft is restored once, when the screen opens.
  }, []);

  const choosePicture = async () => {
    try {
      const [picked] = await pickImages();
      if (!picked || !isOpen.current) return;
      if (!isAllowedUnderstandImage(picked)) {
        showAlert(t('仅支持 PNG、JPEG、WEBP、HEIC、HEIF 格式的图片'));
        return;
      }
      setIsAdding(true);
      if (!(await isPicture(picked.uri))) {
        toast.error(t(NOT_A_PICTURE));
        return;
      }
      const image = await keepPhoto(picked.uri);
      if (isOpen.current) setImage(image);
      else forgetMomentPicture(image);
    } catch (error) {
      logger.error('select moment image error', error);
      tellOnce(error, t('图片处理失败，请重试'));
    } finally {
      setIsAdding(false);
    }
  };

  return {
    content,
    /** A picture was chosen and is not there yet. */
    isAdding,
    setText: (text: string) => change({ text }),
    choosePicture,
    removePicture: () => setImage(undefined),
  };
}
