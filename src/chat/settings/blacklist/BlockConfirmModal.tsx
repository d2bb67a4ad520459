import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ConfirmModal, ThemedText } from '@/ui/kit';

const BLOCK_CONSEQUENCES = [
  '• 对方可以给你发送消息',
  '• 对方可以查看你的状态变化和朋友圈动态',
  '• 你无法回复消息',
];

interface BlockConfirmModalProps {
  visible: boolean;
  contactName?: string;
  onConfirm: () => void;
  onClose: () => void;
}

/** Explains what happens when the user blocks a role, and asks for confirmation. */
export function BlockConfirmModal({
  visible,
  contactName,
  onConfirm,
  onClose,
}: BlockConfirmModalProps) {
  const { t } = useTranslation();
  return (
    <ConfirmModal
      modalType={visible ? 'block' : null}
      title={t('将{{name}}加入黑名单', { name: contactName || t('Ta') })}
      confirmText={t('确认加入黑名单')}
      onConfirm={onConfirm}
      onClose={onClose}
    >
      <View className="mb-8 w-full gap-2 px-2">
        <ThemedText>{t('加入黑名单后：')}</ThemedText>
        {BLOCK_CONSEQUENCES.map((text) => (
          <ThemedText key={text} className="text-text/70">
            {t(text)}
          </ThemedText>
        ))}
      </View>
    </ConfirmModal>
  );
}
