import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerItem } from '@/ai/stickers';
import { tellOnce } from '@/core/api';
import { toast } from '@/platform/toast';
import { getDescription } from './stickerFile';

/** Asks before a sticker of the user's own is deleted. */
export function useStickerDeletion() {
  const { t } = useTranslation();
  const { deleteCustomerStickers, refetchStickerStats } = useRemoteStickers();
  const [sticker, setSticker] = useState<StickerItem>();
  const isDeleting = useRef(false);

  const confirm = async () => {
    if (!sticker || isDeleting.current) return;
    isDeleting.current = true;
    try {
      await deleteCustomerStickers(sticker);
      toast.success(t('删除成功'));
    } catch (error) {
      tellOnce(error, t('删除失败，请重试'));
    }
    isDeleting.current = false;
    void refetchStickerStats();
    setSticker(undefined);
  };

  return {
    ask: setSticker,
    question: {
      modalType: sticker && 'delete',
      title: t('删除自定义表情'),
      message: t('确定要删除「{{name}}」表情吗？', { name: getDescription(sticker?.name ?? '') }),
      confirmText: t('删除'),
      onConfirm: () => void confirm(),
      onClose: () => setSticker(undefined),
    },
  };
}
