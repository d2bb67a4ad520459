import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerItem } from '@/ai/stickers';
import { tellOnce } from '@/core/api';
import { toast } from '@/platform/toast';
import { getDescription } from './stickerFile';

const TOAST = { id: 'sticker-deletion' };

/** Asks before a sticker of the user's own is deleted. */
export function useStickerDeletion() {
  const { t } = useTranslation();
  const { deleteCustomerStickers, refetchStickerStats } = useRemoteStickers();
  const [sticker, setSticker] = useState<StickerItem>();

  const confirm = async () => {
    if (!sticker) return;
    setSticker(undefined);
    toast.loading(t('删除中...'), TOAST);
    try {
      await deleteCustomerStickers(sticker);
      toast.success(t('删除成功'), TOAST);
    } catch (error) {
      toast.dismiss(TOAST.id);
      tellOnce(error, t('删除失败，请重试'));
    }
    void refetchStickerStats();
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
