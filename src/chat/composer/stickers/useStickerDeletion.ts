import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useRemoteStickers, type StickerItem } from '@/ai/stickers';
import { showErrorToast } from '@/core/api';
import { toast } from '@/platform/toast';
import { getCustomStickerDescription } from './stickerFile';

const DELETION_TOAST = { id: 'sticker-deletion' };

/**
 * Deletes a custom sticker after the user has confirmed. Returns the props of the `ConfirmModal`
 * that asks the user.
 */
export function useStickerDeletion() {
  const { t } = useTranslation();
  const { deleteCustomerStickers, refetchStickerStats } = useRemoteStickers();
  /** The sticker that is deleted if the user confirms. Undefined while the modal is closed. */
  const [sticker, setSticker] = useState<StickerItem>();

  const deleteSticker = async () => {
    if (!sticker) return;
    setSticker(undefined);
    toast.loading(t('删除中...'), DELETION_TOAST);
    try {
      await deleteCustomerStickers(sticker);
      toast.success(t('删除成功'), DELETION_TOAST);
    } catch (error) {
      toast.dismiss(DELETION_TOAST.id);
      showErrorToast(error, t('删除失败，请重试'));
    }
    void refetchStickerStats();
  };

  return {
    askToDelete: setSticker,
    isModalOpen: sticker !== undefined,
    modalProps: {
      // The modal is open while `modalType` is set.
      modalType: sticker && 'delete',
      title: t('删除自定义表情'),
      message: t('确定要删除「{{name}}」表情吗？', {
        name: getCustomStickerDescription(sticker?.name ?? ''),
      }),
      confirmText: t('删除'),
      onConfirm: () => void deleteSticker(),
      onClose: () => setSticker(undefined),
    },
  };
}
