import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';

interface SettingsOptimizeModalProps {
  visible: boolean;
  onConfirm: () => void;
  onClose: () => void;
}

const ignoreCloseRequest = () => undefined;

/**
 * Suggests improving a persona that moderation has refused. Stays open when the user presses
 * outside the modal.
 */
export function SettingsOptimizeModal({ visible, onConfirm, onClose }: SettingsOptimizeModalProps) {
  const { t } = useTranslation();
  const title = t('可一鍵優化角色人設');
  return (
    <ModalCenter visible={visible} aria-label={title} onClose={ignoreCloseRequest}>
      <ThemedText type="xl" role="heading" className="mb-6 text-center font-medium">
        {title}
      </ThemedText>
      <View className="w-full flex-row gap-4">
        <Button variant="cancel" text={t('取消')} className="shrink" onPress={onClose} />
        <Button variant="confirm" text={t('一鍵修復')} className="shrink" onPress={onConfirm} />
      </View>
    </ModalCenter>
  );
}
