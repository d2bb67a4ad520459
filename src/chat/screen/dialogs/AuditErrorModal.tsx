import { useTranslation } from 'react-i18next';
import { Button, ModalCenter, ThemedText } from '@/ui/kit';

interface AuditErrorModalProps {
  /** Set when the role's persona did not pass moderation. The words are not for the user. */
  msg: string | null;
  onClose: () => void;
}

export function AuditErrorModal({ msg, onClose }: AuditErrorModalProps) {
  const { t } = useTranslation();
  return (
    <ModalCenter visible={Boolean(msg)} onClose={onClose}>
      <ThemedText type="xl" role="heading" className="mb-6 text-center font-medium">
        {t('目前角色人設不符合要求，請修改')}
      </ThemedText>
      <Button variant="confirm" text={t('好的')} onPress={onClose} />
    </ModalCenter>
  );
}
