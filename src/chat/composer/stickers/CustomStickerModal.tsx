import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { Pressable, ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { MODAL_TOAST_PROVIDER_KEY } from '@/platform/toast';
import { UploadSvg } from '@/ui/icons';
import {
  BottomSafeAreaView,
  GradientButton,
  OverlayModal,
  ThemedActivityIndicator,
  ThemedInput,
  ThemedText,
  Toaster,
  useKeyboardPadding,
} from '@/ui/kit';
import { useSaveSticker, type StickerDraft } from './useSaveSticker';

const MAX_DESCRIPTION_LENGTH = 12;

interface CustomStickerModalProps extends StickerDraft {
  visible: boolean;
  /**
   * Saves the sticker. Called with the description after moderation has approved it. Resolves to
   * whether the sticker is saved. Never rejects.
   */
  onConfirm: (approvedDescription: string) => Promise<boolean>;
  onClose: () => void;
  onUploadPress: () => void;
  onDescriptionChange: (description: string) => void;
}

interface PickImageButtonProps extends Pick<StickerDraft, 'previewUri' | 'isUploading'> {
  disabled?: boolean;
  onPress: () => void;
}

function PickImageButton({ previewUri, isUploading, disabled, onPress }: PickImageButtonProps) {
  const { t } = useTranslation();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('点击上传')}
      disabled={disabled}
      className="h-[150px] w-[150px] self-center"
      onPress={onPress}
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

/**
 * A separate component, so that `useSaveSticker` unmounts when the modal closes. This cancels the
 * save if moderation is still checking the description.
 */
function StickerForm({
  description,
  previewUri,
  isUploading,
  onConfirm,
  onClose,
  onUploadPress,
  onDescriptionChange,
}: Omit<CustomStickerModalProps, 'visible'>) {
  const { t } = useTranslation();
  const { isSaving, save } = useSaveSticker({
    draft: { description, previewUri, isUploading },
    saveApprovedSticker: onConfirm,
    onClose,
  });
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
      <PickImageButton
        previewUri={previewUri}
        isUploading={isUploading}
        disabled={isUploading || isSaving}
        onPress={onUploadPress}
      />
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
        // A change during the save would not be saved.
        editable={!isSaving}
        onChangeText={onDescriptionChange}
      />
      <GradientButton text={t('保存定制')} isBusy={isSaving} className="mt-6" onPress={save} />
      <BottomSafeAreaView />
    </ScrollView>
  );
}

export function CustomStickerModal({ visible, ...form }: CustomStickerModalProps) {
  const { t } = useTranslation();
  const keyboardPadding = useKeyboardPadding();
  const { onClose } = form;
  return (
    <OverlayModal visible={visible} aria-label={t('自定义表情')} onRequestClose={onClose}>
      <Animated.View style={keyboardPadding} className="flex-1 bg-black/40">
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('关闭')}
          tabIndex={-1}
          className="min-h-14 flex-1"
          onPress={onClose}
        />
        <View className="w-full max-w-[600px] shrink self-center overflow-hidden rounded-t-[28px] bg-surface">
          <StickerForm {...form} />
        </View>
      </Animated.View>
      <Toaster providerKey={MODAL_TOAST_PROVIDER_KEY} />
    </OverlayModal>
  );
}
