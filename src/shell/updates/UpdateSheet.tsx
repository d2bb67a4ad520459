import { useTranslation } from 'react-i18next';
import { ScrollView, View } from 'react-native';
import type { AppVersionInfo } from '@/core/remote-config';
import { Button, SheetInModal, ThemedText } from '@/ui/kit';

interface UpdateSheetProps {
  /** The texts about the update. The sheet is open while they are defined. */
  texts?: AppVersionInfo;
  /** The button for users who do not want to update. */
  secondaryButton?: { text: string; onPress: () => void };
  onUpdate: (texts: AppVersionInfo) => void;
  /** Called when the user closes the sheet. If undefined, the sheet cannot be closed. */
  onClose?: () => void;
}

export function UpdateSheet({ texts, secondaryButton, onUpdate, onClose }: UpdateSheetProps) {
  const { t } = useTranslation();
  return (
    <SheetInModal
      show={texts !== undefined}
      aria-label={texts?.title}
      enablePanDownToClose={onClose !== undefined}
      onClose={() => onClose?.()}
    >
      <View className="w-full shrink gap-4 px-2 pt-4">
        <ThemedText type="title" role="heading" className="text-center">
          {texts?.title}
        </ThemedText>
        <ScrollView className="max-h-[300px] shrink grow-0">
          <ThemedText className="text-center text-text/80">{texts?.content}</ThemedText>
        </ScrollView>
        <View className="mt-2 flex-row gap-3">
          {secondaryButton ? (
            <Button
              variant="cancel"
              text={secondaryButton.text}
              className="min-h-12 w-auto px-5"
              onPress={secondaryButton.onPress}
            />
          ) : null}
          <Button
            variant="confirm"
            text={t('前往升级')}
            className="min-h-12 w-auto flex-1"
            onPress={() => {
              if (texts) onUpdate(texts);
            }}
          />
        </View>
      </View>
    </SheetInModal>
  );
}
