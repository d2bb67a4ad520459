import { Text, View } from 'react-native';
import { Button, GlassModal, ThemedText } from '@/ui/kit';

interface ConfirmAccountMoveModalProps {
  visible: boolean;
  /**
   * The name of the user's account in the sibling app (Tascal). The data of that account will
   * replace the data of this account.
   */
  nickname: string;
  onCancel: () => void;
  onConfirm: () => void;
}

/** Asks for a final confirmation before the signed-in account's data is replaced. */
export const ConfirmAccountMoveModal = ({
  visible,
  nickname,
  onCancel,
  onConfirm,
}: ConfirmAccountMoveModalProps) => (
  <GlassModal visible={visible} aria-label="確認用tascal帳號覆蓋本帳號？" showCloseButton={false}>
    <ThemedText type="lg" role="heading" className="text-center font-semibold">
      確認用tascal帳號<Text className="text-primary"> {nickname} </Text>覆蓋本帳號？
    </ThemedText>
    <ThemedText type="moment" className="mb-6 mt-3 text-center text-text/70">
      覆蓋後，本帳號內目前角色人設、聊天記錄、動態、餘額將消失，該操作不可撤銷，是否繼續綁定
    </ThemedText>
    <View className="flex-row gap-3">
      <Button variant="cancel" className="flex-1" text="取消" onPress={onCancel} />
      <Button variant="confirm" className="flex-1" text="立即覆蓋" onPress={onConfirm} />
    </View>
  </GlassModal>
);
