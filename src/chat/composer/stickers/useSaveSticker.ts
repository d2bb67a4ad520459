import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { checkStickerDescription } from '@/ai/stickers';
import { logger } from '@/core/diagnostics';
import { MODAL_TOAST_PROVIDER_KEY, toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';

export const STICKER_DESCRIPTION_ERROR_TOAST = {
  id: 'sticker-description-error',
  providerKey: MODAL_TOAST_PROVIDER_KEY,
};

/** The content of the modal for a new sticker. */
export interface StickerDraft {
  description: string;
  previewUri?: string;
  /** Whether the image is still being uploaded or checked. */
  isUploading?: boolean;
}

interface SaveStickerInput {
  draft: StickerDraft;
  /** Resolves to whether the sticker is saved. Never rejects. */
  saveApprovedSticker: (approvedDescription: string) => Promise<boolean>;
  onClose: () => void;
}

/**
 * Call this hook in a component that unmounts when the modal closes. Otherwise, the sticker is
 * saved even if the user closes the modal while the description is being checked.
 */
export function useSaveSticker({ draft, saveApprovedSticker, onClose }: SaveStickerInput) {
  const { t } = useTranslation();
  const beginSaving = useScreenTaskStarter();
  const [isSaving, setIsSaving] = useState(false);
  const showError = (text: string) => void toast.error(text, STICKER_DESCRIPTION_ERROR_TOAST);

  const checkAndSave = async (description: string) => {
    const { isStillCurrent } = beginSaving();
    setIsSaving(true);
    try {
      const { isApproved } = await checkStickerDescription(description);
      if (!isStillCurrent()) return;
      if (!isApproved) {
        showError(t('表情包描述包含敏感词，请修改后重试'));
        return;
      }
      const isSaved = await saveApprovedSticker(description);
      if (!isStillCurrent()) return;
      if (isSaved) onClose();
      else showError(t('表情包上传失败，请重试'));
    } catch (error) {
      logger.warning('Failed to check the description of a sticker', error);
      if (isStillCurrent()) showError(t('请求失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };

  const save = () => {
    if (isSaving) return;
    if (draft.isUploading) showError(t('表情包上传中，请稍后再试'));
    else if (!draft.previewUri) showError(t('请先选择图片'));
    else if (!draft.description) showError(t('请添加对表情包的描述'));
    else void checkAndSave(draft.description);
  };
  return { isSaving, save };
}
