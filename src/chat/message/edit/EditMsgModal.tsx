import { useState } from 'react';
import { View } from 'react-native';
import { useTranslation } from '@/core/i18n/useTranslation';
import { showErrorToast } from '@/core/api';
import { checkText } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { BottomSheetWrapper, Button, ThemedInput, useScreenTaskStarter } from '@/ui/kit';

interface EditMsgModalProps {
  visible: boolean;
  /** The text before the edit. */
  content: string;
  onSave: (content: string) => void;
  onClose: () => void;
}

const TOAST_OPTIONS = { id: 'edit-message' };

export const EditMsgModal = ({ visible, onClose, ...formProps }: EditMsgModalProps) => {
  const { t } = useTranslation();
  return (
    <BottomSheetWrapper
      show={visible}
      onClose={onClose}
      aria-label={t('编辑消息')}
      enableContentPanningGesture={false}
    >
      <EditForm {...formProps} onClose={onClose} />
    </BottomSheetWrapper>
  );
};

/**
 * Mounted only while the sheet is open, so that the text field always starts with the current text
 * of the message.
 */
function EditForm({ content, onSave, onClose }: Omit<EditMsgModalProps, 'visible'>) {
  const { t } = useTranslation();
  const [text, setText] = useState(content);
  const [isChecking, setIsChecking] = useState(false);
  const startScreenTask = useScreenTaskStarter();

  const save = async () => {
    const trimmedText = text.trim();
    if (!trimmedText) {
      toast.error(t('消息不能为空'), TOAST_OPTIONS);
      return;
    }
    const { isStillCurrent } = startScreenTask();
    setIsChecking(true);
    try {
      const { isApproved } = await checkText(trimmedText, 'CHAT_INPUT');
      // If the user closed the sheet during the check, discard the edit.
      if (!isStillCurrent()) return;
      if (isApproved) {
        onSave(trimmedText);
        onClose();
      } else {
        toast.error(t('消息包含敏感词，请修改后重试'), TOAST_OPTIONS);
      }
    } catch (error) {
      if (isStillCurrent()) showErrorToast(error, t('保存失败'));
    } finally {
      setIsChecking(false);
    }
  };

  return (
    <View className="w-full gap-4 pt-2">
      <ThemedInput
        autoFocus
        multiline
        editable={!isChecking}
        value={text}
        onChangeText={setText}
        placeholder={t('编辑消息')}
        accessibilityLabel={t('编辑消息')}
        className="max-h-60 min-h-32 rounded-[20px] border border-text/10 px-4 py-3 focus:border-primary"
        style={{ textAlignVertical: 'top' }}
      />
      <Button
        variant="confirm"
        text={t('保存')}
        disabled={isChecking}
        onPress={() => void save()}
      />
    </View>
  );
}
