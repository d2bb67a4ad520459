import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';

interface AuditErrorModalProps {
  /**
   * Why moderation has refused the role's persona. The modal is open while there is a reason, but
   * does not show the reason itself.
   */
  msg: string | null;
  onClose: () => void;
}

/** Asks the user to edit a persona that moderation has refused. */
export function AuditErrorModal({ msg, onClose }: AuditErrorModalProps) {
  const { t } = useTranslation();
  const { id } = useRouteParams<{ id: string }>();
  const openSettings = () => {
    onClose();
    router.navigate({ pathname: '/chat/setting', params: { id, needOptimize: 'true' } });
  };
  return (
    <ModalCenter visible={Boolean(msg)} onClose={onClose}>
      <ThemedText type="xl" role="heading" className="mb-6 text-center font-medium">
        {t('目前角色人設不符合要求，請修改')}
      </ThemedText>
      <View className="w-full flex-row gap-4">
        <Button variant="cancel" text={t('取消')} className="shrink" onPress={onClose} />
        <Button variant="confirm" text={t('去修改')} className="shrink" onPress={openSettings} />
      </View>
    </ModalCenter>
  );
}
