import { Image } from 'expo-image';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { checkStickerDescription } from '@/ai/stickers';
import { MODAL_TOAST_PROVIDER, toast } from '@/platform/toast';
import { UploadSvg } from '@/ui/icons';
import {
  BottomSafeAreaView,
  GradientButton,
  OverlayModal,
  ThemedActivityIndicator,
  ThemedInput,
  ThemedText,
  Toaster,
  useKeyboardSpace,
  useScreenTask,
} from '@/ui/kit';

const MAX_DESCRIPTION_LENGTH = 12;

export const DESCRIPTION_ERROR_TOAST = {
  id: 'sticker-description-error',
  providerKey: MODAL_TOAST_PROVIDER,
};

interface CustomStickerModalProps {
  visible: boolean;
  onClose: () => void;
  onUploadPress: () => void;
  /**
   * Called after moderation has approved the description. Resolves to whether the sticker is saved.
   */
  onConfirm: () => Promise<boolean>;
  description: string;
  onDescriptionChange: (description: string) => void;
  previewUri?: string;
  /** Whether the image is still being uploaded or checked. */
  isUploading?: boolean;
}

/**
 * Returns a function that validates the form, sends the description to moderation, and saves the
 * sticker. Shows errors to the user.
 */
function useSaveSticker({
  description,
  previewUri,
  isUploading,
  onConfirm,
  onClose,
}: CustomStickerModalProps) {
  const { t } = useTranslation();
  const beginSaving = useScreenTask();
  const [isSaving, setIsSaving] = useState(false);
  const showError = (text: string) => void toast.error(text, DESCRIPTION_ERROR_TOAST);

  const checkAndSave = async () => {
    // If the modal closes during moderation, `isStillCurrent` returns false, and the sticker is not
    // saved.
    const { isStillCurrent } = beginSaving();
    setIsSaving(true);
    try {
      const { isApproved } = await checkStickerDescription(description);
      if (!isStillCurrent()) return;
      if (!isApproved) {
        showError(t('表情包描述包含敏感词，请修改后重试'));
        return;
      }
      const isSaved = await onConfirm();
      if (!isStillCurrent()) return;
      if (isSaved) onClose();
      else showError(t('表情包上传失败，请重试'));
    } catch {
      if (isStillCurrent()) showError(t('请求失败，请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  };
  const save = () => {
    if (isUploading) showError(t('表情包上传中，请稍后再试'));
    else if (!previewUri) showError(t('请先选择图片'));
    else if (!description) showError(t('请添加对表情包的描述'));
    else void checkAndSave();
  };
  return { isSaving, save };
}

function ImageButton({ previewUri, isUploading, onUploadPress }: CustomStickerModalProps) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('点击上传')}
      disabled={isUploading}
      className="h-[150px] w-[150px] self-center"
      onPress={onUploadPress}
    >
      {previewUri ? (
        <View className="flex-1 overflow-hidden rounded-2xl">
          <Image
            source={previewUri}
            accessibilityLabel=""
            contentFit="cover"
            style={{ width: 150, height: 150 }}
          />
          {isUploading ? (
            <View className="absolute inset-0 items-center justify-center bg-black/40">
              <ThemedActivityIndicator
                size="large"
                color="#ffffff"
                accessibilityLabel={t('加载中...')}
              />
            </View>
          ) : null}
        </View>
      ) : (
        <View className="flex-1 items-center justify-center gap-2 rounded-xl border-[1.5px] border-dashed border-text/25 bg-surface-muted">
          <View style={{ transform: [{ scale: 42 / 24 }] }}>
            <UploadSvg />
          </View>
          <ThemedText type="sm" className="mt-2 text-text/70">
            {t('点击上传')}
          </ThemedText>
        </View>
      )}
    </Pressable>
  );
}

function StickerForm(props: CustomStickerModalProps) {
  const { t } = useTranslation();
  const { description, onDescriptionChange } = props;
  const { isSaving, save } = useSaveSticker(props);
  return (
    <ScrollView
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      className="grow-0"
      contentContainerClassName="px-6 pb-5 pt-6"
    >
      <ThemedText type="subtitle" role="heading" className="mb-5 text-center">
        {t('自定义表情')}
      </ThemedText>
      <ImageButton {...props} />
      <ThemedText type="sm" className="mt-3 text-center text-primary">
        {t('文件大小不超过 2MB')}
      </ThemedText>
      <View className="mb-2 mt-6 flex-row justify-between">
        <ThemedText type="md">
          {t('描述')}
          <ThemedText type="md" className="text-primary">
            {' *'}
          </ThemedText>
        </ThemedText>
        <ThemedText type="sm" className="text-text/70">
          {`${description.length}/${MAX_DESCRIPTION_LENGTH}`}
        </ThemedText>
      </View>
      <ThemedInput
        value={description}
        accessibilityLabel={t('描述')}
        placeholder={t('请添加表情的含义，例如：开心')}
        className="rounded-2xl bg-surface-muted px-4"
        maxLength={MAX_DESCRIPTION_LENGTH}
        onChangeText={onDescriptionChange}
      />
      <GradientButton text={t('保存定制')} isBusy={isSaving} className="mt-6" onPress={save} />
      <BottomSafeAreaView />
    </ScrollView>
  );
}

/** The modal in which the user creates a sticker from an image and a description. */
export function CustomStickerModal(props: CustomStickerModalProps) {
  const { t } = useTranslation();
  const { visible, onClose } = props;
  return (
    <OverlayModal visible={visible} aria-label={t('自定义表情')} onRequestClose={onClose}>
      <Animated.View style={useKeyboardSpace()} className="flex-1 bg-black/40">
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('关闭')}
          tabIndex={-1}
          className="min-h-14 flex-1"
          onPress={onClose}
        />
        <View className="w-full max-w-[600px] shrink self-center overflow-hidden rounded-t-[28px] bg-surface">
          <StickerForm {...props} />
        </View>
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER} />
    </OverlayModal>
  );
}
